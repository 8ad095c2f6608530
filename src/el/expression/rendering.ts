import { constantText, type Syntax } from './syntax.ts'

/**
 * Writes an expression back as text, without delimiters. Adds everything that its value depends on to `terms`: every
 * path and every call, in the form used by the Java layer and the data-change listeners.
 */
export function render(expression: Syntax, terms: Set<string>, renderPath = (path: string) => path): string {
  return write(expression)

  /** The head of an index or a call is a part of that term, not a term of its own. */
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
      case 'index': {
        const base = write(syntax.base, true)
        const key = write(syntax.index)
        // Rows are known everywhere by the path that they give themselves, which has single quotes.
        const isRow = base.endsWith('.treeNodeBindings.providers') && key.startsWith('"')
        return term(`${base}[${isRow ? `'${key.slice(1, -1)}'` : key}]`)
      }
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

  /** Joins the parts with "+". This needs an empty text in front unless one of the first two parts is a text. */
  function writeText(parts: Syntax[]): string {
    const startsAsText = parts
      .slice(0, 2)
      .some(part => part.kind === 'constant' && typeof part.value === 'string')
    const texts = parts.map(part => write(part))
    return (startsAsText ? texts : ['""', ...texts]).reduce((left, right) => `(${left} + ${right})`)
  }
}
