import { KroObj } from '../core/obj.ts'
import type { KroContainer } from '../display/container.ts'
import type { KroContext } from '../display/context.ts'
import { KroParallelPlayable, type KroPlayable, KroSequentialPlayable } from './playable.ts'

/** An object that represents data of a component. The `animate` methods add their animations to the handler. */
export interface AnimatableObject {
  getId(): unknown
  animateUpdate(handler: KroDataAnimationHandler, old: any): void
  animateInsert(handler: KroDataAnimationHandler): void
  /** The object can be moved to the container, to stay visible during its animation. */
  animateDelete(handler: KroDataAnimationHandler, deleteContainer: KroContainer | undefined): void
}

type Objects = readonly (AnimatableObject | null | undefined)[]

const NOBODY = -1

/** Animates the change from the old to the new data of a component, object by object. */
export class KroDataAnimationHandler extends KroObj {
  declare _context: KroContext | undefined
  declare _deleteContainer: KroContainer | undefined
  /** The slots play one after another, and the animations in a slot at the same time. */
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

  /** Pairs each old object with the first unpaired new one that has the same id. */
  constructAnimation(oldObjects: Objects | undefined, newObjects: Objects): void {
    // The index of the first unpaired object of each id, and for each object the index of the next one with its id.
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

  /** Returns the number of slots. */
  getNumPlayables(): number {
    return this._slots.length
  }
}
KroObj.createSubclass(KroDataAnimationHandler, KroObj, 'KroDataAnimationHandler')
