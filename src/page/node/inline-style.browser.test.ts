import { expect, test } from 'vitest'
import { removeVariable } from '#el'
import { showPage } from '../test-support.ts'

test.for([
  ['color: #{row.value}; width: 40px', 'red', 'color: red; width: 40px;'],
  ['color: #{row.value}; width: 40px', 'red; position: fixed; width: 9px', 'width: 40px;'],
  ['color: #{row.value}; width: 40px', 'red; width: 40px; position: fixed', 'width: 40px;'],
  [
    'background-image: url(#{row.value})',
    'data:image/gif;base64,R0lGODdhAQ',
    'background-image: url("data:image/gif;base64,R0lGODdhAQ");',
  ],
  ['#{row.value}', 'color: red; width: 40px', 'color: red; width: 40px;'],
  ['width: 40px; #{row.value}', 'color: red; height: 9px', 'width: 40px; color: red; height: 9px;'],
  ["#{row.value ? 'color: ' + row.value : ''}", 'red; position: fixed', ''],
  [
    "width: 40px; #{empty row.value ? '' : 'color: red; height: 9px'}",
    'late',
    'width: 40px; color: red; height: 9px;',
  ],
  [
    'background: #{row.value}; width: 40px',
    'url("my photos/Grün@2x.png") red',
    'background: url("my photos/Grün@2x.png") red; width: 40px;',
  ],
  ['background: #{row.value}; width: 40px', 'url(//elsewhere.test/a.png)', 'width: 40px;'],
  ['background: #{row.value}; width: 40px', 'u\\72l("http://elsewhere.test/a.png")', 'width: 40px;'],
  ['background: #{row.value}; width: 40px', 'image-set("//elsewhere.test/a.png" 1x)', 'width: 40px;'],
  // Names of files are text, whatever is in them.
  [
    'background-image: url(#{row.value}); width: 40px',
    "O'Brien (2).png",
    'background-image: url("O\'Brien (2).png"); width: 40px;',
  ],
  [
    "background-image: url('photos/#{row.value}'); width: 40px",
    "O'Brien;2.png",
    'background-image: url("photos/O\'Brien;2.png"); width: 40px;',
  ],
  ['background-image: url(#{row.value})', '"my photo.png"', 'background-image: url("my photo.png");'],
  // A value cannot swallow the declarations behind it, either.
  ['color: #{row.value}; width: 40px', 'rgb(1, 2', 'width: 40px;'],
  ['color: #{row.value}; width: 40px', 'red /*', 'width: 40px;'],
  ['color: #{row.value}#{row.value}', 'red; position: fixed;', ''],
  ['color: #{row.value}', 'red !important', 'color: red !important;'],
  [
    "#{row.value == 'red' ? 'width: 1px; color: ' : 'color: '}#{row.value}; #{'height: ' + (4 + 5) + 'px'}",
    'blue; width: 1px',
    'height: 9px;',
  ],
  ["width: #{(row.value == 1 ? 20 : 10) + 5}px; #{''}#{''}height: 9px", 1, 'width: 25px; height: 9px;'],
])('the style %s with %s', async ([style, value, shown]) => {
  removeVariable('row')
  await showPage(`<zov:page id="box" inlineStyle="${style}"/>`, { beans: { row: { value } } })
  await expect.poll(() => document.getElementById('box')?.style.cssText).toBe(shown)
})

test('a style follows its values', async () => {
  removeVariable('row')
  const row: Record<string, unknown> = { color: 'red', width: 40 }
  const style = "color: #{row.color}; width: #{row.width + 1}px; #{row.isLow ? 'height: 9px' : ''}"
  const container = await showPage(`<zov:page id="box" inlineStyle="${style}"/>`, { beans: { row } })
  const shown = () => document.getElementById('box')?.style.cssText
  await expect.poll(shown).toBe('color: red; width: 41px;')
  container.change(() => Object.assign(row, { color: 'blue', isLow: true }))
  await expect.poll(shown).toBe('color: blue; width: 41px; height: 9px;')
  container.change(() => Object.assign(row, { color: null, width: 20 }))
  await expect.poll(shown).toBe('width: 21px; height: 9px;')
})

test.for([
  ['an address of spaces', `url(${' '.repeat(100_000)})`],
  ['a text of addresses', `"${'url('.repeat(25_000)}"`],
])('a style with %s does not hold up the page', async ([, value]) => {
  removeVariable('row')
  const start = performance.now()
  await showPage('<zov:page id="box" inlineStyle="color: #{row.value}; width: 40px"/>', {
    beans: { row: { value } },
  })
  await expect.poll(() => document.getElementById('box')?.style.cssText).toBe('width: 40px;')
  expect(performance.now() - start).toBeLessThan(1000)
})
