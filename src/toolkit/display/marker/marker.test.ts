import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { KroAgent } from '../../browser/agent.ts'
import { KroSolidFill } from '../../draw/fills.ts'
import { KroSolidStroke } from '../../draw/strokes.ts'
import { KroRectangle } from '../../draw/values.ts'
import { KroSelectionEffectUtils } from '../selection.ts'
import { KroPath } from '../shapes.ts'
import { testContext } from '../test-back-end.ts'
import { KroMarkerGradient } from './gradient.ts'
import { KroMarker } from './marker.ts'
import { KroMarkerUtils } from './templates.ts'

let context: ReturnType<typeof testContext>['context']
let calls: string[]
let marker: KroMarker
const stroke = new KroSolidStroke('green', 1, 3)
const fill = new KroSolidFill('red', 1)

beforeEach(() => {
  ;({ context, calls } = testContext())
  marker = new KroMarker(context, KroMarker.CIRCLE, 10, 20, 8, 8, 'm', 2)
  marker.setDataColor('#FF0000')
  marker.setStroke(stroke)
  marker.setFill(fill)
  context.getStage().addChild(marker)
})

afterEach(() => {
  vi.restoreAllMocks()
})

const look = () => {
  const line = marker.getStroke() as KroSolidStroke | undefined
  return [`${line?.getColor()} ${line?.getWidth()}`, (marker.getFill() as KroSolidFill).getColor()]
}

test('the scale stretches the box from its corner', () => {
  expect(calls).toContain('m.setBounds(10,20,16,8,undefined)')
  expect([marker.getSx(), marker.getSy(), marker.getWidth(), marker.getSize()]).toEqual([2, 1, 8, 16])
  expect(marker.getMaintainAspect()).toBe(false)
})

test.each([
  [7, 7],
  ['3', 3],
  [KroMarker.NONE, KroMarker.SQUARE],
  [KroMarker.CUSTOM, KroMarker.SQUARE],
  ['unknown', KroMarker.SQUARE],
  ['', KroMarker.SQUARE],
  [['a.png'], KroMarker.IMAGE],
])('the shape %j is of type %s', (shape, type) => {
  expect(new KroMarker(context, shape, 0, 0, 5, 5).getType()).toBe(type)
})

test('shape names are converted to codes', () => {
  const names = ['tu', 'roundedRectangle', 'h', 'Circle', '', undefined]
  expect(names.map(KroMarker.convertShapeString)).toEqual([3, 7, 6, -1, -1, -1])
})

test('a marker with a definition takes a missing size from it', () => {
  KroMarkerUtils.getMarkerList(context).set('pin', new KroPath(context, 'M0,0 L30,40', 'custompin'))
  const pin = new KroMarker(context, 'pin', 0, 0, 0, 12, 'pin', undefined, undefined, true)
  expect([pin.getType(), pin.getWidth(), pin.getHeight(), pin.getMaintainAspect()]).toEqual([8, 30, 12, true])
  expect(calls).toContain('pin.setBounds(0,0,30,12,custompin)')
})

test('a missing image is replaced by that of the closest state', () => {
  const states = (sources: string[]) => {
    const image = new KroMarker(context, sources, 0, 0, 5, 5)
    return [0, 1, 2, 3].map(state => image.GetMarkerImage(state)).join('')
  }
  expect([states(['a']), states(['a', 'b']), states(['a', '', 'c'])]).toEqual(['aaaa', 'abab', 'aaca'])
  expect(marker.GetMarkerImage(0)).toBeUndefined()
})

test('markers with images show their state by the image', () => {
  const image = new KroMarker(context, ['a', 'b'], 0, 0, 5, 5, 'i')
  image.setSelected(true)
  image.setSelected(true)
  image.showHoverEffect()
  expect(calls.filter(call => call.startsWith('i.Update'))).toHaveLength(2)
  expect(image.getStroke()).toBeUndefined()
})

test('with filters, hover is shown by a stroke and selection by glows, independently of each other', () => {
  marker.setSelected(true)
  const glows = [...marker._drawEffects!]
  expect([glows.length, marker.getStroke()]).toEqual([3, stroke])
  marker.showHoverEffect()
  expect(look()).toEqual(['rgb(191,0,0) 1.5', 'red'])
  marker.setSelected(false)
  expect([look()[0], marker.getNumDrawEffects()]).toEqual(['rgb(191,0,0) 1.5', 0])
  marker.hideHoverEffect()
  expect(marker.getStroke()).toBe(stroke)
  marker.setSelected(true)
  expect(marker._drawEffects).toEqual(glows)
})

test('on a touch device selection is shown by a stroke, and then the former one is restored', () => {
  vi.spyOn(KroAgent.getAgent(), 'isTouchDevice').mockReturnValue(true)
  marker.showHoverEffect()
  marker.setSelected(true)
  expect(look()).toEqual(['black 2', 'red'])
  marker.hideHoverEffect()
  expect(look()).toEqual(['black 2', 'red'])
  marker.setSelected(false)
  expect([marker.getStroke(), marker.getFill()]).toEqual([stroke, fill])
})

test('without filters, hover is shown by a pulsing stroke and selection by a white fill', () => {
  marker.setSelectionType(KroSelectionEffectUtils.SEL_TYPE_STROKE_NO_FILTERS)
  marker.showHoverEffect()
  const pulse = marker._selectingAnimator
  expect([look(), !!pulse]).toEqual([['rgb(191,0,0) 1.5', 'red'], true])
  marker.SetStrokeWidth(4)
  marker.setSelected(true)
  expect(look()).toEqual(['#FF0000 1.5', '#ffffff'])
  expect(marker._selectingAnimator).toBe(pulse)
  marker.hideHoverEffect()
  expect([look(), marker._selectingAnimator]).toEqual([['#FF0000 1.5', '#ffffff'], undefined])
  marker.setSelected(false)
  expect([marker.getStroke(), marker.getFill()]).toEqual([stroke, fill])
})

test('the stroke of a hovered marker grows and shrinks every two seconds', () => {
  vi.useFakeTimers()
  marker.setSelectionType(KroSelectionEffectUtils.SEL_TYPE_STROKE_NO_FILTERS)
  marker.showHoverEffect()
  const widths = [1000, 1000, 1100, 1000].map(time => {
    vi.advanceTimersByTime(time)
    return marker.GetStrokeWidth()
  })
  expect(widths).toEqual([4.5, 1.5, 4.5, 1.5].map(width => expect.closeTo(width, 1)))
  marker.hideHoverEffect()
  vi.advanceTimersByTime(100)
  expect([marker.getStroke(), vi.getTimerCount()]).toEqual([stroke, 0])
  vi.useRealTimers()
})

test('a hollow outline has the same width at every scale', () => {
  marker.setScaleX(2)
  marker.setScaleY(4)
  marker.setHollow('red')
  expect(calls.at(-1)).toBe('m.setHollow(red,1.5)')
  marker.setStroke(undefined)
  marker.setScaleX(0)
  marker.setHollow('red')
  expect(calls.at(-1)).toBe('m.setHollow(red,1)')
})

test('a linked text follows the opacity and visibility of the marker', () => {
  const text = new KroMarker(context, KroMarker.CIRCLE, 0, 0, 1, 1)
  marker.setText(text)
  marker.setAlpha(0.5)
  marker.setVisible(false)
  expect([text.getAlpha(), text.getVisible()]).toEqual([0.5, false])
})

test('a gradient is centred on the marker', () => {
  const circle = new KroMarker(context, KroMarker.CIRCLE, 0, 0, 10, 20)
  const radial = KroMarkerGradient.createMarkerGradient('#FF0000', circle, 0.5)
  expect(radial).toMatchObject({ _cx: 5, _cy: 10, _radius: 5 })
  expect([radial.getBounds(), radial.getAlphas(), radial.getColors()?.[0]]).toEqual([
    [-5, -5, 10, 10],
    [0.5, 0.5, 0.5, 0.5],
    '#ff3333',
  ])
  const human = new KroMarker(context, KroMarker.HUMAN, 0, 0, 10, 20)
  const linear = KroMarkerGradient.createMarkerGradient('#FF0000', human, 1)
  expect(linear).toMatchObject({ _angle: 135 })
  expect(linear.getBounds()).toEqual([-5, -5, 10, 10])
})

test('the human figure is measured once for each drawing', () => {
  const human = KroMarkerUtils.getBuiltinMarkerInfo(context, 'human')!
  expect(KroMarkerUtils.getBuiltinMarkerInfo(context, 'human')).toBe(human)
  expect(KroMarkerUtils.getBuiltinMarkerInfo(testContext().context, 'human')).not.toBe(human)
  const { x, y, w, h } = human._dim ?? new KroRectangle()
  expect([x, y, w, h]).toEqual([0.5, 0.4, 75.1, 198.5].map(value => expect.closeTo(value, 1)))
})
