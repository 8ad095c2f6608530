/** Numbers values in the order in which they appear, as two pages that look the same may have different ones. */
class Numbers extends Map<string, number> {
  of(value: string): number {
    if (!this.has(value)) this.set(value, this.size + 1)
    return this.get(value)!
  }
}

const WITH_IDS = /^(id|for|aria-(labelledby|describedby|owns|controls))$/

/** Classes that stay when they are no longer needed. */
const LASTING = ['zov-outputText-rightToLeft']

/** Which item of a carousel is in the middle depends on which one was there before. */
const OF_CURRENT_ITEM = /^(class|aria-hidden|aria-disabled|inert|tabindex|title|style|data-zov.*)$/

/** Returns a line for each element and each text on the page, without what may differ between equal pages. */
export function describePage(): string[] {
  const lines: string[] = []
  const ids = new Numbers()
  let colors = new Numbers()

  const describeAttribute = (element: Element, { name, value }: Attr): string[] => {
    if (element.closest('.zov-carousel_item, .zov-carousel') && OF_CURRENT_ITEM.test(name)) return []
    if (name === 'class')
      value = [...element.classList]
        .filter(part => !LASTING.includes(part))
        .sort()
        .join(' ')
    else if (name === 'style' && !value)
      return [] // its last property was removed
    else if (WITH_IDS.test(name))
      value = value
        .split(' ')
        .map(id => ids.of(id))
        .join(' ')
    return [`${name}=${value}`]
  }
  const describeShape = (shape: Element, { name, value }: Attr): string[] => {
    if (name === 'id' || name === 'style') return []
    // Items of a drawing keep their default colours and shapes while others come and go.
    if (name === 'fill' || name === 'stroke') return [`${name}=${colors.of(value.replace(/\(#.*/, ''))}`]
    if (name === 'd') return [boxOf(shape as SVGPathElement)]
    return value.includes('url(') ? [name] : [`${name}=${roundNumbers(value)}`]
  }
  const visit = (node: Node, indent: string) => {
    if (node instanceof Text && node.data) lines.push(indent + JSON.stringify(node.data))
    if (!(node instanceof Element) || isInvisible(node)) return
    if (node.matches('svg')) colors = new Numbers()
    const describe = node instanceof SVGElement ? describeShape : describeAttribute
    const attributes = Array.from(node.attributes).flatMap(attribute => describe(node, attribute))
    const value = node.matches('input, textarea') ? JSON.stringify((node as HTMLInputElement).value) : ''
    lines.push(`${indent}${node.localName} ${value} ${attributes.sort().join(' ')}`)
    if (node.matches('.zov-carousel_item-text, .zov-carousel_spin-info')) return
    for (const child of node.childNodes) visit(child, `${indent}  `)
  }
  visit(document.querySelector('#bodyPage .zov-view')!, '')
  return lines
}

function isInvisible(element: Element): boolean {
  return element.matches('defs, [hidden]') || Number(element.getAttribute('fill-opacity') ?? 1) < 0.01
}

function boxOf(path: SVGPathElement): string {
  const { x, y, width, height } = path.getBBox()
  return [x, y, x + width, y + height].map(Math.round).join(' ')
}

function roundNumbers(text: string): string {
  return text.replaceAll(/-?\d*\.?\d+(e-?\d+)?/g, number => String(Math.round(Number(number))))
}
