import $ from 'jquery'
import { createField, type Field, nameControl } from '#common-tags'
import {
  applyRequiredMarker,
  createBlock,
  type DragExtra,
  isValueTrue,
  processZovEvent,
  registerInputValue,
  type TypeHandler,
  ValueChangeEvent,
  type ZovNode,
} from '#page'
import { readNumber, readScale, type Scale, snap, stepFrom, toFraction, toValue } from './scale.ts'

/** A number between two others, chosen with a handle on a track. */
export const inputNumberSlider: TypeHandler = {
  createChildrenNodes(node) {
    registerInputValue(node, 'value')
    return false
  },

  create(node) {
    node.setConverter(null)
    const field = createField(node)
    field.fieldValue.append(createBlock('container', createSlider(node, field)))
    if (field.isDisable) field.fieldValue.append(createBlock('disable'))
    applyRequiredMarker(node, field)
    return field.fieldRoot
  },
}

function createSlider(node: ZovNode, { isReadOnly, isDisable }: Field): HTMLElement {
  const scale = readScale(node)
  const initial = node.getAttribute('value')
  let value = snap(readNumber(initial, initial === undefined ? 0 : scale.minimum), scale)

  const handle = createBlock('valve')
  const track = createBlock('slider', createBlock('valve-background', handle))

  /** While it is dragged the handle lies where the finger is, else where the value is. */
  const show = (fraction = toFraction(value, scale)) => {
    track.style.setProperty('--zov-fraction', String(fraction))
    track.dataset.value = String(value)
    if (!isReadOnly) handle.ariaValueNow = String(value)
  }
  show()
  if (isReadOnly) return track

  track.append(createBlock('selected'))
  handle.id = `${node.getId()}::valve`
  handle.role = 'slider'
  handle.ariaOrientation = 'horizontal'
  handle.ariaValueMin = String(scale.minimum)
  handle.ariaValueMax = String(scale.maximum)
  nameControl(handle, node)
  if (isValueTrue(node.getAttribute('required'))) handle.ariaRequired = 'true'
  if (isDisable) {
    handle.ariaDisabled = 'true'
    return track
  }

  const choose = (chosen: number, before = value) => {
    value = snap(chosen, scale)
    show()
    node.setAttributeResolvedValue('value', value)
    processZovEvent(node, 'valueChange', 'value', value, new ValueChangeEvent(before, value))
  }

  $(track).tap(event => {
    const release = event.originalEvent as MouseEvent | TouchEvent
    // A click by key or by voice is at no place.
    if (release.type === 'click') return
    event.stopPropagation()
    const { pageX } = 'changedTouches' in release ? release.changedTouches[0]! : release
    choose(toValue(findFraction(track, pageX), scale))
  })

  let before = value
  /** How far from the middle of the handle the finger has taken it. */
  let grip = 0
  $(track).drag('.valve-background', {
    start(event, extra) {
      keepFromPage(event, extra)
      before = value
      grip = findFraction(track, extra.pageX) - toFraction(value, scale)
    },
    drag(event, extra) {
      keepFromPage(event, extra)
      const fraction = Math.min(Math.max(findFraction(track, extra.pageX) - grip, 0), 1)
      value = snap(toValue(fraction, scale), scale)
      show(fraction)
    },
    end(event, extra) {
      keepFromPage(event, extra)
      choose(value, before)
    },
  })

  handle.tabIndex = 0
  handle.addEventListener('keydown', event => {
    const chosen = findByKey(event.key, value, scale, isRightToLeft(track))
    if (chosen === undefined) return
    event.preventDefault()
    choose(chosen)
  })
  return track
}

/** Where on the track a place on the page lies: 0 at its start, 1 at its end. */
function findFraction(track: HTMLElement, pageX: number): number {
  const { left, width } = track.getBoundingClientRect()
  const fraction = (pageX - window.scrollX - left) / width
  return isRightToLeft(track) ? 1 - fraction : fraction
}

/** The number that a key leads to; absent for a key that is none of a slider's. */
function findByKey(key: string, value: number, scale: Scale, isRightToLeft: boolean): number | undefined {
  switch (key) {
    case 'ArrowUp':
      return stepFrom(value, 1, scale)
    case 'ArrowDown':
      return stepFrom(value, -1, scale)
    case 'ArrowRight':
      return stepFrom(value, isRightToLeft ? -1 : 1, scale)
    case 'ArrowLeft':
      return stepFrom(value, isRightToLeft ? 1 : -1, scale)
    case 'Home':
      return scale.minimum
    case 'End':
      return scale.maximum
  }
}

function isRightToLeft(element: HTMLElement): boolean {
  return getComputedStyle(element).direction === 'rtl'
}

function keepFromPage(event: JQuery.TriggeredEvent, extra: DragExtra): void {
  event.preventDefault()
  event.stopPropagation()
  extra.preventDefault = true
  extra.stopPropagation = true
}
