import { KroObj, KroSvgUtils } from '#toolkit'

let lastId = 0

export const KroSvgShapeUtils = {
  createElement<Name extends keyof SVGElementTagNameMap>(
    name: Name,
    id?: string,
  ): SVGElementTagNameMap[Name] {
    const elem = document.createElementNS(KroSvgUtils.SVG_NS, name) as SVGElementTagNameMap[Name]
    if (id) elem.id = id
    return elem
  },

  /** Returns an id that is unique on the page. */
  getUniqueId(prefix?: string): string {
    return `${prefix || '$'}${lastId++}`
  },
}
KroObj.createSubclass(KroSvgShapeUtils, KroObj, 'KroSvgShapeUtils')
