import $ from 'jquery'
import {
  acceptsInput,
  createField,
  describeControl,
  type Field,
  getValue,
  refreshBy,
  registerChoice,
  reportChange,
} from '#common-tags'
import {
  applyRequiredMarker,
  createBlock,
  elementOf,
  isRightToLeft,
  type TypeHandler,
  type ZovNode,
} from '#page'
import { readNumber, readScale, type Scale, snap, stepFrom, toFraction, toValue } from './scale.ts'

/** A slider. The user chooses a number by moving a handle on a track. */
export const inputNumberSlider: TypeHandler = {
  createChildrenNodes: registerChoice,

  create(node) {
    const field = createField(node)
    field.fieldValue.append(createBlock('container', createSlider(node, field)))
    if (field.isDisable) field.fieldValue.append(createBlock('disable'))
    applyRequiredMarker(node, field)
    return field.fieldRoot
  },

  refresh(node, changes) {
    if (refreshTrack(node, changes)) return true
    // Replacing the element would interrupt the user, so it is postponed until they release the handle.
    const isHeld = held !== undefined && elementOf(node)!.contains(held)
    if (isHeld) outdated.add(node)
    return isHeld
  },
}

const refreshTrack = refreshBy('.slider', (track, node) => {
  if (track !== held) showValue(track, node)
})

/** The track whose handle the user is moving. Meanwhile it ignores changes of the model. */
let held: HTMLElement | undefined

/** The sliders to re-render when the handle is released. */
const outdated = new WeakSet<ZovNode>()

function createSlider(node: ZovNode, field: Field): HTMLElement {
  const scale = readScale(node)
  const handle = createBlock('valve')
  const grip = createBlock('valve-background', handle)
  const track = createBlock('slider', grip)
  track.id = `${node.getId()}::track`
  grip.id = `${node.getId()}::grip`
  track.dataset.min = String(scale.minimum)
  track.dataset.max = String(scale.maximum)
  track.setAttribute('step', String(scale.step))
  if (!field.isReadOnly) {
    track.append(createBlock('selected'))
    handle.id = `${node.getId()}::valve`
    handle.role = 'slider'
    handle.ariaOrientation = 'horizontal'
    handle.ariaValueMin = String(scale.minimum)
    handle.ariaValueMax = String(scale.maximum)
    describeControl(handle, node, field)
    if (!field.isDisable) bindInput(track, handle, node, scale)
  }
  showValue(track, node)
  return track
}

function showValue(track: HTMLElement, node: ZovNode): void {
  const scale = readScale(node)
  const value = getValue(node)
  show(track, snap(readNumber(value, value === undefined ? 0 : scale.minimum), scale), scale)
}

/** Moves the handle to the value or, during a drag, to where the finger is. */
function show(track: HTMLElement, value: number, scale: Scale, fraction = toFraction(value, scale)): void {
  track.style.setProperty('--zov-fraction', String(fraction))
  track.dataset.value = String(value)
  const handle = track.querySelector('[role=slider]')
  if (handle) handle.ariaValueNow = String(value)
}

function bindInput(track: HTMLElement, handle: HTMLElement, node: ZovNode, scale: Scale): void {
  const getShown = () => Number(track.dataset.value)
  const choose = (value: number, before = getShown()) => {
    show(track, value, scale)
    reportChange(node, before, value)
  }

  $(track).tap(function (event) {
    const release = event.originalEvent as MouseEvent | TouchEvent
    // A click by keyboard or screen reader has no position.
    if (release.type === 'click' || !acceptsInput(node)) return
    event.stopPropagation()
    const { pageX } = 'changedTouches' in release ? release.changedTouches[0]! : release
    choose(snap(toValue(findFraction(this, pageX), scale), scale))
  })

  /** The value before the user moved the handle, by finger or by key. */
  let before = 0
  /** The distance of the finger from the middle of the handle, as a fraction of the track. */
  let grip = 0
  /** The position of the track when `grip` was measured. */
  let place = ''
  const takeHold = (pageX: number, fraction: number) => {
    grip = findFraction(track, pageX) - fraction
    place = describePlace(track)
  }
  const letGo = () => {
    held = undefined
    choose(getShown(), before)
    if (outdated.delete(node)) node.__rerenderNode()
  }
  $(track).drag('.valve-background', {
    start(_event, extra) {
      held = track
      before = getShown()
      takeHold(extra.pageX, toFraction(before, scale))
    },
    drag(_event, extra) {
      extra.preventDefault = true
      // The phone was rotated. The drag continues from where the handle is now.
      if (place !== describePlace(track)) takeHold(extra.pageX, toFraction(getShown(), scale))
      const fraction = Math.min(Math.max(findFraction(track, extra.pageX) - grip, 0), 1)
      show(track, snap(toValue(fraction, scale), scale), scale, fraction)
    },
    end: letGo,
  })

  handle.tabIndex = 0
  handle.addEventListener('keydown', event => {
    const value = findByKey(event.key, getShown(), scale, isRightToLeft(track))
    if (value === undefined) return
    event.preventDefault()
    if (held !== track) before = getShown()
    held = track
    show(track, value, scale)
  })
  // While a key is held down, the handle keeps moving. Only the final value is sent to the model.
  for (const type of ['keyup', 'blur']) {
    handle.addEventListener(type, () => {
      if (held === track) letGo()
    })
  }
}

function describePlace(track: HTMLElement): string {
  const { left, width } = track.getBoundingClientRect()
  return `${left} ${width}`
}

/** Converts a position on the page to one on the track, from 0 at its start to 1 at its end. */
function findFraction(track: HTMLElement, pageX: number): number {
  const { left, width } = track.getBoundingClientRect()
  const fraction = (pageX - window.scrollX - left) / width
  return isRightToLeft(track) ? 1 - fraction : fraction
}

/** Returns the value that a key leads to, or undefined if the key has no meaning for sliders. */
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
