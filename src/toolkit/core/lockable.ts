import { KroObj } from './obj.ts'

/**
 * Base class of values that become read-only when a display object takes them: paints, matrices and draw effects. While
 * a value is locked, its setters do nothing. To change it, change a copy, which is unlocked, and set that instead.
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
