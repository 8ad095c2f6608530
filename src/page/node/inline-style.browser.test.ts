import { expect, test } from 'vitest'
import { removeVariable } from '#el'
import { showPage } from '../test-support.ts'

test.for([
  ['color: #{row.value}; width: 40px', 'red', 'color: red; width: 40px;'],
  ['color: #{row.value}; width: 40px', 'red; position: fixed; width: 9px', 'width: 40px;'],
  ['color: #{row.value}; width: 40px', 'red; width: 40px; position: fixed', 'color: red;'],
  [
    'background-image: url(#{row.value})',
    'data:image/gif;base64,R0lGODdhAQ',
    'background-image: url("data:image/gif;base64,R0lGODdhAQ");',
  ],
  ['#{row.value}', 'color: red; width: 40px', 'color: red; width: 40px;'],
])('the style %s with %s', async ([style, value, shown]) => {
  removeVariable('row')
  await showPage(`<zov:page id="box" inlineStyle="${style}"/>`, { beans: { row: { value } } })
  await expect.poll(() => document.getElementById('box')?.style.cssText).toBe(shown)
})
