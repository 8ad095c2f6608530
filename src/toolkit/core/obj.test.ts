import { expect, test } from 'vitest'
import { KroLockable } from './lockable.ts'
import { copyOf, KroObj, lateClass } from './obj.ts'

class Paint extends KroLockable {
  declare color: string

  constructor(color?: string) {
    super()
    if (new.target === Paint) this._Init(color)
  }

  override _Init(color = 'none'): void {
    super._Init()
    this.color = color
  }

  override clone(): Paint {
    return copyOf(this)
  }

  override mergeProps(target: Paint): void {
    super.mergeProps(target)
    target.color = this.color
  }
}
KroObj.createSubclass(Paint, KroLockable, 'KroTestPaint')

test('a constructor function can derive from a native class', () => {
  function Gloss(this: any, color: string, shine: number) {
    this._Init(color, shine)
  }
  const Declared = Gloss as any
  KroObj.createSubclass(Declared, Paint, 'KroTestGloss')
  Declared.prototype._Init = function (color?: string, shine?: number) {
    Declared.superclass._Init.call(this, color)
    this.shine = shine
  }
  Declared.prototype.mergeProps = function (target: any) {
    Declared.superclass.mergeProps.call(this, target)
    target.shine = this.shine
  }

  const gloss = new Declared('red', 3)
  gloss.__lock()
  const copy = gloss.clone()
  expect(copy).toBeInstanceOf(Declared)
  expect(copy).toBeInstanceOf(Paint)
  expect(copy).toMatchObject({ color: 'red', shine: 3 })
  expect([gloss.isLocked(), copy.isLocked()]).toEqual([true, false])
  expect(copy.getTypeName()).toBe('KroTestGloss')
})

test('classes and holders are found by their type names', () => {
  const holder = { half: (x: number) => x / 2 }
  KroObj.createSubclass(holder, KroObj, 'KroTestHolder')
  expect(KroObj.owner['KroTestHolder']).toBe(holder)
  expect(KroObj.getTypeName(holder)).toBe('KroTestHolder')
  expect(KroObj.getTypeName(class Nameless extends Paint {})).toBe('Nameless')

  class Later {}
  KroObj.createSubclass(Later, Later, 'KroTestHolder')
  expect(KroObj.owner['KroTestHolder']).toBe(Later)
  expect(Later).not.toHaveProperty('superclass')
  KroObj.createSubclass(undefined, KroObj, 'KroTestNothing')
  expect(KroObj.owner).not.toHaveProperty('KroTestNothing')
})

test('the error for a missing class names it', () => {
  expect(() => lateClass('KroMissing')).toThrow('KroMissing is missing: load the script that declares it')
})
