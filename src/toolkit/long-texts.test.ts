import { expect, test } from 'vitest'
import { readDeclarations } from './display/css-values.ts'
import { KroColorUtils } from './draw/color.ts'
import { KroNumberText } from './draw/number-text.ts'
import { KroPathUtils } from './draw/path.ts'

const READERS: Record<string, (text: string) => unknown> = {
  styles: readDeclarations,
  colors: text =>
    [text, `rgb(${text}%`].map(color => [KroColorUtils.getRed(color), KroColorUtils.isColor(color, true)]),
  numbers: text => KroNumberText.shorten([1], [text]),
  paths: KroPathUtils.createPathArray,
}

const PIECES = ['(', '"(', `"'(`, '1', '1 ', '.', '-', ' ', ';', 'M1 ', 'rgb(', ',', 'a:b;', '\u0661,']

test.for(Object.entries(READERS))('reading %s from a text of 100 kB does not take long', ([, read]) => {
  const slow = PIECES.filter(piece => {
    const text = piece.repeat(100_000 / piece.length)
    // On a busy machine, others take most of the time.
    const start = process.cpuUsage()
    for (const whole of [text, `${text})`, `a${text}'`]) read(whole)
    return process.cpuUsage(start).user > 1_000_000
  })
  expect(slow).toEqual([])
})
