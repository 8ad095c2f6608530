import { constantText, type Syntax } from './syntax.ts'

/**
 * Writes an expression back as text, without delimiters. Adds to `terms` what its value depends on: every path and
 * every call, in the form in which the Java layer and the data-change listeners know them.
 */
export function render(expression: Syntax, terms: Set<string>, renderPath = (path: string) => path): string {
  return write(expression)

  /** What an index or a call applies to is a part of that term, and none itself. */
  function write(syntax: Syntax, isHead = false): string {
    const term = (text: string) => {
      if (!isHead) terms.add(text)
      return text
    }
    switch (syntax.kind) {
      case 'constant':
        return constantText(syntax.value)
      case 'variable':
        return term(renderPath(syntax.path))
      case 'property':
        return term(`${write(syntax.base, syntax.base.kind === 'call')}.${syntax.path}`)
      case 'index':
        return term(`${write(syntax.base, true)}[${write(syntax.index)}]`)
      case 'call':
        return term(`${write(syntax.callee, true)}(${syntax.args.map(arg => write(arg)).join(', ')})`)
      case 'unary': {
        const isWord = /\w/.test(syntax.operator)
        const operand = write(syntax.operand)
        return isWord ? `${syntax.operator}(${operand})` : `(${syntax.operator}${operand})`
      }
      case 'binary':
        return `(${write(syntax.left)} ${syntax.operator} ${write(syntax.right)})`
      case 'conditional':
        return `((${write(syntax.condition)})? ${write(syntax.then)} : ${write(syntax.otherwise)})`
      case 'text':
        return writeText(syntax.parts)
    }
  }

  /** "+" joins as text only when one side is text. */
  function writeText(parts: Syntax[]): string {
    const startsAsText = parts
      .slice(0, 2)
      .some(part => part.kind === 'constant' && typeof part.value === 'string')
    const texts = parts.map(part => write(part))
    return (startsAsText ? texts : ['""', ...texts]).reduce((left, right) => `(${left} + ${right})`)
  }
}
