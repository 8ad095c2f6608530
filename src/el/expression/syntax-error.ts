import { ELException } from '../core/exceptions.ts'
import { Framework, level } from '../core/logging.ts'
import { getInfoString, TAVOInfoBundleName } from '../core/message-bundles.ts'
import { constantText, type Syntax } from './syntax.ts'

/** The placeholder for a missing operand. */
export const MISSING: Syntax = { kind: 'constant', value: null }

export function message(key: string, ...args: unknown[]): string | null {
  return getInfoString(TAVOInfoBundleName, key, ...args)
}

/** Creates the exception for a syntax error. The error is always logged, even if the exception is caught. */
export function syntaxError(problem: string | null, column: number, text: string): ELException {
  const error = message('MSG_ERROR_IN_EL_PARSING', problem, column, text) ?? ''
  Framework.logp(level.SEVERE, 'tavo.qv.internal.el.parser', 'EL Parser', error)
  return new ELException(error)
}

/** Describes how many tokens the operators need, and which were found. */
export function incompleteExpression(expression: Syntax): string | null {
  const tokens = listTokens(expression)
  const found = tokens.filter(token => token !== undefined)
  const list = found.map((token, index) => ` token[${index}] = '${token}' `).join('')
  return message('MSG_EL_PARSER_INCORRECT_OPERANDS', `[${tokens.length}, ${found.length}]`, `{${list}}`)
}

/** Lists the tokens with operands before their operator. A missing operand is undefined. */
function listTokens(syntax: Syntax): (string | undefined)[] {
  switch (syntax.kind) {
    case 'constant':
      return [syntax === MISSING ? undefined : constantText(syntax.value)]
    case 'variable':
      return [syntax.path]
    case 'property':
      return [...listTokens(syntax.base), syntax.path, '.']
    case 'index':
      return [...listTokens(syntax.base), ...listTokens(syntax.index), '[']
    case 'call':
      return [...listTokens(syntax.callee), ...syntax.args.flatMap(listTokens), 'INVOKE']
    case 'unary':
      return [...listTokens(syntax.operand), syntax.operator]
    case 'binary':
      return [...listTokens(syntax.left), ...listTokens(syntax.right), syntax.operator]
    case 'conditional':
      return [syntax.condition, syntax.then, syntax.otherwise].flatMap(listTokens).concat('?')
    case 'text':
      return syntax.parts.flatMap(listTokens)
  }
}
