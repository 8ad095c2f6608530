import $ from 'jquery'
import {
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

/** A number between two others, chosen with a handle on a track. */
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
    // A new element would take the handle out of the user's hand: it comes when he lets go.
    const isHeld = held !== undefined && elementOf(node)!.contains(held)
    if (isHeld) outdated.add(node)
    return isHeld
  },
}

const refreshTrack = refreshBy('.slider', (track, node) => {
  if (track !== held) showValue(track, node)
})

/** The track on which the user is moving the handle: it follows him, whatever the model says meanwhile. */
let held: HTMLElement | undefined

/** The sliders whose elements are to be made anew. */
const outdated = new WeakSet<ZovNode>()

function createSlider(node: ZovNode, field: Field): HTMLElement {
  const scale = readScale(node)
  const handle = createBlock('valve')
  const track = createBlock('slider', createBlock('valve-background', handle))
  track.id = `${node.getId()}::track`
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

/** While it is dragged the handle lies where the finger is, else where the value is. */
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
    // A click by key or by voice is at no place.
    if (release.type === 'click') return
    event.stopPropagation()
    const { pageX } = 'changedTouches' in release ? release.changedTouches[0]! : release
    choose(snap(toValue(findFraction(this, pageX), scale), scale))
  })

  /** The value when the user took hold of the handle, by finger or by key. */
  let before = 0
  /** How far from the middle of the handle the finger has taken it. */
  let grip = 0
  /** Where the track was then. */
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
      // The phone has turned in the user's hands: he goes on from where the handle is.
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
  // A key that is held down moves the handle on and on: the model hears where it has got to.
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
