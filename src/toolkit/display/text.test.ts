import { beforeEach, expect, test } from 'vitest'
import type { KroRectangle } from '../draw/values.ts'
import { KroContainer } from './container.ts'
import type { KroContext } from './context.ts'
import { KroCSSStyle } from './css-style.ts'
import { testContext } from './test-back-end.ts'
import { KroText } from './text.ts'

let context: KroContext
let text: KroText

beforeEach(() => {
  ;({ context } = testContext())
  text = new KroText(context, undefined, 0, 0, 't')
  context.getStage().addChild(text)
})

test.each([
  ['abcdefghij', 100, 'abcdefghij'],
  ['abcdefghijklmnopqrst', 100, 'abcdefg...'],
  ['abcdefghijklmnopqrst', 99, 'abcdef...'],
  ['a', 5, '...'],
  // A number that is cut would be a different number.
  ['Store 12,500', 110, 'Store...'],
  ['12,500,000', 90, '...'],
  ['', 5, ''],
])('%j within %s pixels is %j', (whole, width, shown) => {
  text.setMaxWidth(width)
  text.setText(whole)
  expect([text.getTextString(), text.getText(), text.isTruncated()]).toEqual([shown, whole, shown !== whole])
  expect(context.getStage().getNumChildren()).toBe(1)
})

test('a text is cut between characters, even if they consist of several UTF-16 units', () => {
  text.setMaxWidth(50)
  text.setText('a👩‍👩‍👧bcdefgh')
  expect(text.getTextString()).toBe('a...')
  text.setMaxWidth(0)
  text.setTruncateAt(5)
  text.setText('a👍👍👍')
  expect(text.getTextString()).toBe('a...')
})

test('a text that was cut is shown in full again when there is more room', () => {
  for (const given of [text, new KroText(context, 'abcdefghij', 0, 0)]) {
    if (given === text) text.setText('abcdefghij')
    const shown = [60, 80, 200, 50, 0].map(width => {
      given.setMaxWidth(width)
      return [given.getTextString(), given.isTruncated()]
    })
    const whole = ['abcdefghij', false]
    expect(shown).toEqual([['abc...', true], ['abcde...', true], whole, ['ab...', true], whole])
  }
  text.setTruncateAt(8)
  text.setMaxWidth(60)
  text.setMaxWidth(200)
  expect([text.getTextString(), text.isTruncated()]).toEqual(['abcde...', true])
})

test.each([
  [0, 'abcdefgh'],
  [1, '...'],
  [3, '...'],
  [5, 'ab...'],
  [8, 'abcdefgh'],
])('a limit of %s characters shows %j', (limit, shown) => {
  text.setText('abcdefgh')
  text.setTruncateAt(limit)
  expect([text.getTextString(), text.isTruncated()]).toEqual([shown, shown !== 'abcdefgh'])
})

test('a limit also applies to the text given to the constructor', () => {
  const given = new KroText(context, 'abcdefgh', 0, 0)
  given.setTruncateAt(5)
  expect(given.getTextString()).toBe('ab...')
})

test('a new style cuts the whole text again', () => {
  text.setMaxWidth(60)
  text.setText('abcdefghij')
  text._maxw = 70
  text.setCSSStyle(new KroCSSStyle('font-size:9px'))
  expect(text.getTextString()).toBe('abcd...')
})

test('a deferred text is only marked, and cut together with others', () => {
  text.truncateText(true)
  text.setMaxWidth(60)
  text.setText('abcdefghij')
  expect([text.getTextString(), text.isTruncated()]).toEqual(['abcdefghij', true])
  text.setFontSize(12)
  expect(text.getDimensions()!.w).toBe(60)
  KroText.truncateTexts([text])
  expect([text.getTextString(), text.isTruncationDeferred()]).toEqual(['abc...', true])
})

test.each([
  ['abcdefghij', 100, 12, 'abcdefghij'],
  ['abcdefghij', 100, 11, undefined],
  ['abcdefghij', 60, 12, 'abc...'],
  ['abcdefghij', 39, 12, undefined],
  ['abcdefghij', 5, 12, undefined],
])('%j in a space of %s by %s', (whole, width, height, shown) => {
  const space = new KroContainer(context)
  context.getStage().addChild(space)
  text.setText(whole)
  const fitted = text.truncateToSpace(space, width, height)
  expect(fitted).toBe(shown && text)
  expect(text.getParent()).toBeUndefined()
  if (shown) expect([text.getTextString(), text.isTruncated()]).toEqual([shown, shown !== whole])
})

test('a callback can decide what fits', () => {
  const tried: number[] = []
  const fits = (box: KroRectangle | undefined, most: number) => {
    tried.push(box!.w)
    return box!.w <= most
  }
  text.setText('abcdefgh')
  expect(text.truncateToCallback(context.getStage(), fits, 70)).toBe(text)
  expect(text.getTextString()).toBe('abcd...')
  expect(tried).toEqual([80, 80, 70, 70])
  expect(text.truncateToCallback(context.getStage(), fits, 30)).toBeUndefined()
})
