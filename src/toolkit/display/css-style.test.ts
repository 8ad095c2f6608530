import { expect, test } from 'vitest'
import { KroCSSStyle } from './css-style.ts'

/** The properties that an inline style results in. */
const read = (inlineStyle: string) => Object.fromEntries(new KroCSSStyle(inlineStyle)._styles)

test.each<[string, Record<string, string>]>([
  ['', {}],
  [' color : red ; ; width ; :x; height: ', { color: '#FF0000' }],
  ['color: Red; Color: red !important', { color: 'Red', Color: 'red !important' }],
  ['font-size:small', { 'font-size': '13px' }],
  ['font-size:big', { 'font-size': '11px' }],
  ['font-size: 1.2em', { 'font-size': '1.2em' }],
  ['color:cyan;background-color:#80FF0000', { color: '#00FFFF', 'background-color': '#80FF0000' }],
  [
    'padding:1px 2px',
    { 'padding-top': '1px', 'padding-right': '2px', 'padding-bottom': '1px', 'padding-left': '2px' },
  ],
  [
    'padding-left:8px;padding:1px 0 0 2px',
    { 'padding-left': '2px', 'padding-top': '1px', 'padding-right': '0', 'padding-bottom': '0' },
  ],
  ['padding-left:8px;padding:1px', { padding: '1px' }],
  ['margin:auto', { margin: '8' }],
  ['margin:1px;margin:1 2 3 4 5', { margin: '1px' }],
  ['border-width:thin', { 'border-width': '2' }],
  ['border:1px solid rgb(185, 185, 180)', { 'border-width': '1px', 'border-color': 'rgb(185,185,180)' }],
  ['border:none', { 'border-width': '0' }],
  ['border:none red', { 'border-color': '#FF0000' }],
  ['border-top:1px solid #ADB6C7', { 'border-top-width': '1px', 'border-top-color': '#ADB6C7' }],
  ['border-left:thin transparent', { 'border-left-width': 'thin', 'border-left-color': '#00FFFFFF' }],
  ['border-left:none', { 'border-left-width': '0' }],
  [
    'border-color:gray #80ff0000 navy',
    {
      'border-top-color': '#848284',
      'border-right-color': '#ff0000',
      'border-bottom-color': '#000084',
      'border-left-color': '#ff0000',
    },
  ],
  [
    'border-color:rgb(1, 2, 3) rgb(4, 5, 6)',
    {
      'border-top-color': 'rgb(1, 2, 3)',
      'border-right-color': 'rgb(4, 5, 6)',
      'border-bottom-color': 'rgb(1, 2, 3)',
      'border-left-color': 'rgb(4, 5, 6)',
    },
  ],
  ['border-color:currentcolor', { 'border-color': 'currentcolor' }],
  ['border-radius:10px 20px / 5px', { 'border-radius': '10px 5px' }],
  ['border-radius:10px / 5px 6px', { 'border-radius': '10px' }],
  ['border-radius:round', { 'border-radius': '0px' }],
  ['background-repeat:repeat no-repeat', { 'background-repeat': 'repeat-x' }],
  ['background-repeat:no-repeat repeat', { 'background-repeat': 'repeat-y' }],
  ['background-repeat:repeat-x repeat-x', { 'background-repeat': 'repeat-x' }],
  ['background-repeat:repeat-x repeat', { 'background-repeat': 'repeat-x repeat' }],
  ['background-image:url(data:a;b);width:1px', { 'background-image': 'url(data:a;b)', width: '1px' }],
  ['font-family:"a;b", \'c;d\';width:1px', { 'font-family': '"a;b", \'c;d\'', width: '1px' }],
  ["font-family:D'A;width:1px", { 'font-family': "D'A", width: '1px' }],
])('reads %j', (inlineStyle, properties) => {
  expect(read(inlineStyle)).toEqual(properties)
})

test('a side falls back to the shorthand, and both are parsed as integers', () => {
  const style = new KroCSSStyle('padding:1.7px;padding-left:8px;margin:auto;border-right:3px solid')
  expect([style.getPaddingTop(), style.getPaddingLeft()]).toEqual([1, 8])
  expect([style.getMarginLeft(), style.getBorderRightWidth(), style.getBorderLeftWidth()]).toEqual([8, 3, 0])
  expect(style.getBorderWidth()).toBe('3px')
})

test.each([
  ["url('a.png')", 'a.png'],
  ['url("a.png")', 'a.png'],
  ["url( 'a.png' )", " 'a.png' "],
  ['none', 'none'],
])('the image %s has the address %s', (value, address) => {
  expect(new KroCSSStyle(`background-image:${value}`).getBackgroundImage()).toBe(address)
})

test("em lengths are relative to the style's own font size, or else to the given one", () => {
  const relative = new KroCSSStyle('font-size:2em;padding:1em')
  expect(relative.resolveEM()).toBe(false)
  expect(relative.toString()).toBe('padding:1em; font-size:2em; ')
  expect(relative.resolveEM('10px')).toBe(true)
  expect(relative.toString()).toBe('padding:20px; font-size:20px; ')

  const absolute = new KroCSSStyle('font-size:12px;width:1.5EM')
  expect(absolute.resolveEM('99px')).toBe(true)
  expect(absolute.getWidth()).toBe('18px')
  expect(new KroCSSStyle('width:5px').resolveEM()).toBe(true)
})

test('copies and merges contain only supported properties with a value', () => {
  const style = new KroCSSStyle('color:red;white-space:nowrap;width:5px')
  expect(style.clone().toString()).toBe('color:#FF0000; width:5px; ')
  const other = new KroCSSStyle('color:blue;height:1px')
  expect(style.clone().merge(other).toString()).toBe('color:#0000FF; height:1px; width:5px; ')
  expect(style.clone().mergeUnder(other).toString()).toBe('color:#FF0000; height:1px; width:5px; ')
  expect(KroCSSStyle.mergeStyles([style, other]).getStyle('color')).toBe('#0000FF')
  expect(KroCSSStyle.mergeStyles().toString()).toBe('')
})

test('a serialised style can be parsed again, and transparent colours stay transparent', () => {
  const text = new KroCSSStyle('border-color:transparent;color:#80ff0000;border-radius:3px').toString()
  expect(text).toBe('border-color:#00FFFFFF; border-radius:3px; color:#80ff0000; ')
  expect(new KroCSSStyle(text).toString()).toBe(text)
})
