import { KroObj } from './obj.ts'

/**
 * A value that is read-only from the moment a display object takes it: paints, matrices and draw effects. Their
 * setters do nothing while it is locked; to change one, change a copy, which is unlocked, and hand that over.
 */
export class KroLockable extends KroObj {
  declare _locked: boolean

  constructor() {
    super()
    if (new.target === KroLockable) this._Init()
  }

  _Init(..._args: any[]): void {
    this._locked = false
  }

  isLocked(): boolean {
    return this._locked
  }

  __lock(): void {
    this._locked = true
  }

  __unlock(): void {
    this._locked = false
  }
}
KroObj.createSubclass(KroLockable, KroObj, 'KroLockable')
