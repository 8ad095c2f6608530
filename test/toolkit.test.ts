import { expect } from 'vitest'
import { test } from './harness.ts'

declare const KroObj: any
declare const KroSolidFill: any

test('scripts of any page can use the toolkit', async ({ tablet }) => {
  await tablet.goto('login.html')
  await tablet.addScriptTag({ url: 'js/toolkit/KroToolkit.js' })
  await tablet.addScriptTag({ url: 'js/toolkit/KroSvgToolkit.js' })
  const seen = await tablet.evaluate(() => {
    // Old application scripts are written like this.
    function Tint(this: any, color: string) {
      this._Init(color, 0.5)
    }
    KroObj.createSubclass(Tint, KroSolidFill, 'Tint')
    const tint = new (Tint as any)('red')
    return [String(window), tint.getColor(), tint.clone().getAlpha(), tint.getTypeName()]
  })
  expect(seen).toEqual(['[object Window]', 'red', 0.5, 'Tint'])
})
