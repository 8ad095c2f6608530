import { KroObj } from '../core/obj.ts'
import type { KroContainer } from '../display/container.ts'
import type { KroContext } from '../display/context.ts'
import { KroParallelPlayable, type KroPlayable, KroSequentialPlayable } from './playable.ts'

/** What changes with a component's data. Each operation adds what it likes to see played to the handler. */
export interface AnimatableObject {
  getId(): unknown
  animateUpdate(handler: KroDataAnimationHandler, old: any): void
  animateInsert(handler: KroDataAnimationHandler): void
  /** The object may move into the container, to be seen while it goes. */
  animateDelete(handler: KroDataAnimationHandler, deleteContainer: KroContainer | undefined): void
}

type Objects = readonly (AnimatableObject | null | undefined)[]

const NOBODY = -1

/** Leads from the old data of a component to the new, object by object. */
export class KroDataAnimationHandler extends KroObj {
  declare _context: KroContext | undefined
  declare _deleteContainer: KroContainer | undefined
  /** Each plays at once, one after the other. */
  declare _slots: KroPlayable[][]

  constructor(context?: KroContext, deleteContainer?: KroContainer) {
    super()
    if (new.target === KroDataAnimationHandler) this.Init(context, deleteContainer)
  }

  Init(context?: KroContext, deleteContainer?: KroContainer): void {
    this._context = context
    this._deleteContainer = deleteContainer
    this._slots = []
  }

  /** An old object and the first new one of its id belong together. */
  constructAnimation(oldObjects: Objects | undefined, newObjects: Objects): void {
    // Where the first new object of each id waits, and behind it the next one of that id.
    const first = new Map<unknown, number>()
    const behind = new Int32Array(newObjects.length)
    for (let place = newObjects.length - 1; place >= 0; place--) {
      const id = newObjects[place]?.getId()
      behind[place] = first.get(id) ?? NOBODY
      first.set(id, place)
    }
    const isMatched = new Uint8Array(newObjects.length)
    for (const old of oldObjects ?? []) {
      if (!old) continue
      const id = old.getId()
      const place = first.get(id) ?? NOBODY
      const successor = newObjects[place]
      if (successor) {
        first.set(id, behind[place]!)
        isMatched[place] = 1
        successor.animateUpdate(this, old)
      } else old.animateDelete(this, this._deleteContainer)
    }
    newObjects.forEach((obj, place) => {
      if (!isMatched[place]) obj?.animateInsert(this)
    })
  }

  add(playable: KroPlayable | undefined, slot = 0): void {
    if (!playable) return
    while (this._slots.length <= slot) this._slots.push([])
    this._slots[slot]!.push(playable)
  }

  getAnimation(): KroPlayable {
    const slots = this._slots.filter(playables => playables.length)
    const parts = slots.map(playables => new KroParallelPlayable(this._context, playables))
    return new KroSequentialPlayable(this._context, parts)
  }

  /** The number of slots. */
  getNumPlayables(): number {
    return this._slots.length
  }
}
KroObj.createSubclass(KroDataAnimationHandler, KroObj, 'KroDataAnimationHandler')
