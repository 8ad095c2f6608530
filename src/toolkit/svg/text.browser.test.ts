import { afterEach, beforeEach, expect, test } from 'vitest'
import { KroCSSStyle, KroMatrix, KroRect, KroText, KroTextArea, KroTextFormatted } from '#toolkit'
import { clearPage, testDrawing } from './test-drawing.ts'

let drawing: ReturnType<typeof testDrawing>
const LOOKS = ['fill', 'font-family', 'cursor', 'dominant-baseline']

beforeEach(() => {
  drawing = testDrawing()
})
afterEach(() => {
  document.documentElement.dir = ''
  clearPage()
})

test('a text is not parsed as markup', () => {
  const text = new KroText(drawing.context, '<b>&amp;', 5, 12, 't')
  drawing.stage.addChild(text)
  expect(drawing.markup()).toBe(
    '<text id="t" fill="rgb(0,0,0)" x="5" y="12" cursor="default"' +
      ' dominant-baseline="text-before-edge">&lt;b&gt;&amp;amp;</text>',
  )
  text.setCSSStyle(new KroCSSStyle('color: #ff0000; font-weight: bold'))
  text.alignBaseline()
  text.alignEnd()
  text.setTextString()
  expect(drawing.markup()).toBe(
    '<text id="t" fill="rgb(255,0,0)" x="5" y="12" cursor="default"' +
      ' font-weight="bold" text-anchor="end"></text>',
  )
})

test('in a right-to-left page texts keep their own direction', () => {
  document.documentElement.dir = 'rtl'
  drawing.stage.addChild(new KroText(drawing.context, 'a'))
  expect(drawing.markup(...LOOKS)).toBe('<text unicode-bidi="plaintext">a</text>')
})

test.each([
  ['rtl', 'C++', true],
  ['ltr', 'C++', true],
  ['ltr', 'مرحبا...', false],
  ['rtl', 'مرحبا...', false],
])('in a page with the direction %s, %s has its punctuation at its end', (direction, name, isEndRight) => {
  document.documentElement.dir = direction
  const texts = [new KroText(drawing.context, name, 100, 50), new KroTextArea(drawing.context, 100, 50)]
  texts[1]!.setMaxWidth(1000)
  texts[1]!.setText(`${name}\n${name}`)
  for (const text of texts) drawing.stage.addChild(text)
  const elems = [...drawing.root.querySelectorAll('text')]
  const placeOf = (elem: SVGTextElement, at: number) => elem.getExtentOfChar(at).x
  expect(elems.map(elem => placeOf(elem, name.length - 1) > placeOf(elem, 0))).toEqual(
    [1, 2, 3].map(() => isEndRight),
  )
})

test('a text is rotated anticlockwise about its rotate point, and then transformed by its matrix', () => {
  const { context, stage, root } = drawing
  const text = new KroText(context, 'a')
  stage.addChild(text)
  const transform = () => root.querySelector('text')!.getAttribute('transform')
  text.setAngle(450)
  expect(transform()).toBeNull()
  text.setRotatePoint(0, 20)
  expect(transform()).toBe('rotate(270 0,20)')
  text.setMatrix(new KroMatrix(context, 1, 0, 0, 1, 5, 6))
  expect(transform()).toBe('matrix(1,0,0,1,5,6) rotate(270 0,20)')
  text.setAngle(-30)
  expect(transform()).toBe('matrix(1,0,0,1,5,6)')
})

test('the lines of a text area are below each other, and keep their attributes when the text changes', () => {
  const { context, stage, markup } = drawing
  const area = new KroTextArea(context, 10, 20, 't')
  stage.addChild(area)
  area.setMaxWidth(1000)
  area.setAlpha(0.5)
  area.setText('one\ntwo')
  const height = area._getMaxTextHeight()!
  const line = (y: number, text: string) =>
    `<text x="10" y="${y}" dominant-baseline="text-before-edge">${text}</text>`
  const hidden = ['fill', 'font-family', 'cursor']
  expect(markup(...hidden)).toBe(
    `<g id="t_g" opacity="0.5">${line(20, 'one')}${line(20 + height, 'two')}</g>`,
  )
  expect(area.getTextString()).toBe('onetwo')
  area.setText('three\nfour')
  expect(markup(...hidden)).toContain(line(20 + height, 'four'))
  area.setLeading(5)
  expect(markup(...hidden)).toContain(line(25 + height, 'four'))
  area.alignMiddle()
  area.setY(0)
  expect(markup(...hidden)).toContain(
    '<text x="10" y="0" dominant-baseline="text-before-edge" text-anchor="middle">',
  )
  area.setText('single')
  expect(markup(...hidden)).toBe(
    '<text id="t" x="10" y="0" dominant-baseline="text-before-edge" text-anchor="middle" opacity="0.5">single</text>',
  )
})

test('a text area without a position is aligned by its style', () => {
  const { context, stage, root } = drawing
  const area = new KroTextArea(context)
  stage.addChild(area)
  area.setMaxWidth(1000)
  const starts = (align: string) => {
    area.setCSSStyle(new KroCSSStyle(`text-align: ${align}`))
    area.setText('a long line\nshort')
    return [...root.querySelectorAll('text')].map(({ x }) => x.baseVal[0]!.value)
  }
  const [, right] = starts('right')
  expect(right).toBeGreaterThan(10)
  expect(starts('center')).toEqual([0, expect.closeTo(right! / 2)])
  expect(starts('justify')).toEqual([0, 0])
})

test.each([
  ['a<br/>b', 'a<tspan x="0" dy="1em">b</tspan>'],
  ['<p>one</p>two', '<tspan>one</tspan><tspan x="0" dy="2em">two</tspan>'],
  [
    '<ul><li>x</li><li>y</li></ul>',
    '<tspan><tspan x="1em">- x</tspan><tspan x="1em" dy="1em">- y</tspan></tspan>',
  ],
  [
    'a<ol><li>x<ul><li>y</li></ul></li></ol><b>z</b>',
    'a<tspan><tspan x="1em" dy="2em">- x<tspan><tspan x="2em" dy="1em">- y</tspan></tspan></tspan></tspan>' +
      '<tspan x="0" dy="2em"><tspan font-weight="bold">z</tspan></tspan>',
  ],
  ['<B>x</B><i>y</i>', '<tspan>x</tspan><tspan font-style="italic">y</tspan>'],
])('the markup %s', (markup, expected) => {
  const text = new KroTextFormatted(drawing.context)
  drawing.stage.addChild(text)
  text.setText('before')
  text.setText(markup)
  expect(drawing.markup(...LOOKS)).toBe(`<text>${expected}</text>`)
})

test.each(['a', 'a ', '<br/>', '<b>', '<p>a</p>', '<ul><li>a</li></ul>', '&amp;', '<'])(
  '100 kB of %j are parsed in time',
  piece => {
    const text = new KroTextFormatted(drawing.context)
    const start = performance.now()
    text.setText(piece.repeat(100_000 / piece.length))
    expect(performance.now() - start).toBeLessThan(10_000) // two seconds on a busy machine
  },
)

test('a text with markup can be read and cut', () => {
  const text = new KroTextFormatted(drawing.context)
  drawing.stage.addChild(text)
  text.setText('all <b>bars</b> of gold')
  expect(text.getText()).toBe('all bars of gold')
  text.setMaxWidth(text.measureText('all bars...').w + 1)
  expect(text.getText()).toBe('all bars...')
  text.setText('silver')
  text.setMaxWidth(1000)
  expect(text.getText()).toBe('silver')
})

test('text that is not valid markup is shown as it is', () => {
  const text = new KroTextFormatted(drawing.context)
  text.setText('a < b')
  expect(text.getText()).toBe('a < b')
})

test.each(['', 'rtl'])(
  'a text is measured with the size and position that it will have on the page (dir=%j)',
  dir => {
    document.documentElement.dir = dir
    const { context, stage, host } = drawing
    host.style.display = 'none'
    const texts = ALIGNMENTS.flatMap(([align, baseline]) =>
      ['  12 bars \n of gold ', 'مرحبا!', ''].map(label => {
        const text = new KroText(context, label, 100, 50)
        text.setCSSStyle(new KroCSSStyle('font-size: 15.5px; font-weight: bold; font-family: serif'))
        text[align]()
        text[baseline]()
        return text
      }),
    )
    const relative = new KroText(context, 'a larger one', 100, 50)
    relative.setCSSStyle(new KroCSSStyle('font-size: 1.5em'))
    texts.push(relative, new KroText(context, 'without a style', 100, 50))
    const detached = texts.map(text => text.getDimensions()!)
    for (const text of texts) stage.addChild(text)
    expect(texts.map(text => text.getDimensions())).toEqual(detached)
    host.style.display = 'block'
    host.style.cssText += 'font: italic 30px serif; letter-spacing: 3px; text-transform: uppercase'
    texts.forEach((text, i) => {
      const { x, y, width, height } = host.querySelectorAll('text')[i]!.getBBox()
      if (!text.getTextString()) return
      const near = (value: number) => expect.closeTo(value, -0.35) // a pixel
      expect(detached[i]).toMatchObject({ x: near(x), w: near(width) })
      // Letters that the font lacks are taken from another one, which may be higher.
      if (/[a-z]/.test(text.getTextString()))
        expect(detached[i]).toMatchObject({ y: near(y), h: near(height) })
    })
  },
)

const ALIGNMENTS = [
  ['alignStart', 'alignTop'],
  ['alignMiddle', 'alignCenter'],
  ['alignEnd', 'alignBottom'],
  ['alignEnd', 'alignBaseline'],
] as const

test('a text is cut to its maximum width, even if it has a child', () => {
  const { context, stage } = drawing
  const text = new KroText(context, 'a text that is far too long', 0, 0)
  stage.addChild(text)
  text.addChild(new KroRect(context, 0, 0, 5, 5))
  text.setMaxWidth(60)
  expect(text.getTextString()).toMatch(/^a t.*\.\.\.$/)
  expect(text.getDimensions()!.w).toBeLessThanOrEqual(60)
})
