import { KroContainer, type KroDisplayable, KroGoLink, KroObj } from '#toolkit'
import { outerElemOf } from './container.ts'
import { writeLink } from './elements.ts'
import { KroSvgShapeUtils } from './shape-utils.ts'

export const KroSvgGoLink = {
  /** Returns the container of the linked shape, which is on top of the former parent. */
  addLink(shape: KroDisplayable, destination?: string, frame?: string): KroDisplayable | undefined {
    const parent = shape.getParent()
    if (!parent) return undefined
    const elem = outerElemOf(shape.getImpl())
    if (elem.closest('a')) return shape

    const link = KroSvgShapeUtils.createElement('a')
    if (destination && KroGoLink.isAllowed(destination)) writeLink(link, destination)
    if (frame) link.setAttribute('target', frame)
    const id = shape.getId()
    const container = new KroContainer(shape.getContext(), id && `${id}_ga`)
    parent.addChild(container)
    container.addChild(shape)
    elem.replaceWith(link)
    link.append(elem)
    return container
  },
}
KroObj.createSubclass(KroSvgGoLink, KroObj, 'KroSvgGoLink')
