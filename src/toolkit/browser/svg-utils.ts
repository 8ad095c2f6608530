import { KroObj } from '../core/obj.ts'
import type { KroDisplayable } from '../display/displayable.ts'
import type { KroRectangle } from '../draw/values.ts'
import { KroTextSizes } from './text-size.ts'

/** The margin around the drag image, so that nothing is clipped. */
export const DRAG_FEEDBACK_MARGIN = 2

export const KroSvgUtils = {
  SVG_NS: 'http://www.w3.org/2000/svg',
  XLINK_NS: 'http://www.w3.org/1999/xlink',

  /** Creates an SVG element that fills its parent. */
  createSvgDocument(id?: string): SVGSVGElement {
    const svg = createSvgElement('svg')
    if (id) svg.id = id
    svg.setAttribute('width', '100%')
    svg.setAttribute('height', '100%')
    return svg
  },

  /** Returns an image of the dragged display objects, measured in the target's coordinates or in their parents'. */
  getDragFeedback(
    displayables: KroDisplayable | KroDisplayable[],
    target?: KroDisplayable,
  ): { width: number; height: number; svg: SVGSVGElement } | undefined {
    const bounds = KroDnDUtils.getDragFeedbackBounds(displayables, target)
    return (
      bounds && {
        width: bounds.w + 2 * DRAG_FEEDBACK_MARGIN,
        height: bounds.h + 2 * DRAG_FEEDBACK_MARGIN,
        svg: pictureOf([displayables].flat(), bounds),
      }
    )
  },
}
KroObj.createSubclass(KroSvgUtils, KroObj, 'KroSvgUtils')

export const KroDnDUtils = {
  /** Returns the box around display objects, in the target's coordinates or, for each, in those of its parent. */
  getDragFeedbackBounds(
    displayables: KroDisplayable | KroDisplayable[] | undefined,
    target?: KroDisplayable,
  ): KroRectangle | undefined {
    let bounds: KroRectangle | undefined
    for (const obj of [displayables ?? []].flat()) {
      const box = obj.getDimensions(target ?? obj.getParent())
      bounds = bounds?.getUnion(box) ?? box
    }
    return bounds
  },
}
KroObj.createSubclass(KroDnDUtils, KroObj, 'KroDnDUtils')

/** Returns copies of the display objects, moved so that their bounds start at the margin. */
function pictureOf(displayables: KroDisplayable[], bounds: KroRectangle): SVGSVGElement {
  const svg = KroSvgUtils.createSvgDocument('dnd')
  const group = createSvgElement('g')
  const [x, y] = [DRAG_FEEDBACK_MARGIN - bounds.x, DRAG_FEEDBACK_MARGIN - bounds.y]
  group.setAttribute('transform', `translate(${x},${y})`)
  KroTextSizes.shieldTexts(group)
  svg.append(group)
  for (const obj of displayables) {
    const { getElem } = obj.getImpl() as unknown as { getElem(): SVGElement }
    const copy = getElem.call(obj.getImpl()).cloneNode(true) as SVGElement
    copy.removeAttribute('filter')
    const wrapper = createSvgElement('g')
    const transform = transformOfParents(obj)
    if (transform) wrapper.setAttribute('transform', transform)
    wrapper.append(copy)
    group.append(wrapper)
  }
  return svg
}

function transformOfParents(obj: KroDisplayable): string | undefined {
  const parent = obj.getParent()
  if (!parent) return undefined
  const matrix = parent.getMatrix().clone()
  for (const ancestor of parent.getPathToStage().slice(1)) matrix.concat(ancestor.getMatrix())
  return `matrix(${matrix._toList()})`
}

function createSvgElement<Name extends keyof SVGElementTagNameMap>(name: Name): SVGElementTagNameMap[Name] {
  return document.createElementNS('http://www.w3.org/2000/svg', name)
}
