import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { KroAgent } from '../browser/agent.ts'
import { KroDocumentUtils } from '../browser/document-utils.ts'
import { KroSolidFill } from '../draw/fills.ts'
import { KroSolidStroke } from '../draw/strokes.ts'
import type { KroShape } from './container.ts'
import { KroMarker } from './marker/marker.ts'
import {
  KroSelectableArc,
  KroSelectableLineMarker,
  KroSelectablePath,
  KroSelectablePolygon,
} from './selectable.ts'
import { KroSelectionEffectUtils } from './selection.ts'
import { KroArc, KroRect } from './shapes.ts'
import { testContext } from './test-back-end.ts'

let context: ReturnType<typeof testContext>['context']
let shape: KroSelectablePolygon
const stroke = new KroSolidStroke('green', 1, 3)
const fill = new KroSolidFill('#FF0000')
const HOVER = 'rgb(191,0,0) 1.5'

beforeEach(() => {
  ;({ context } = testContext())
  shape = new KroSelectablePolygon(context, [0, 0, 9, 0, 9, 9], 'p')
  shape.setDataColor('#FF0000')
  shape.setStroke(stroke)
  shape.setFill(fill)
})

afterEach(() => {
  vi.restoreAllMocks()
  vi.useRealTimers()
})

/** Stroke, fill and number of effects. */
function look(of: KroShape) {
  const [line, inside] = [
    of.getStroke() as KroSolidStroke | undefined,
    of.getFill() as KroSolidFill | undefined,
  ]
  return [line && `${line.getColor()} ${line.getWidth()}`, inside?.getColor(), of.getNumDrawEffects()]
}

/** "h" and "s" start hover and selection, "H" and "S" end them. */
function change(target: KroSelectablePolygon | KroMarker, states: string) {
  for (const state of states) {
    if (state === 'h') target.showHoverEffect()
    if (state === 'H') target.hideHoverEffect()
    if (state === 's') target.setSelected(true)
    if (state === 'S') target.setSelected(false)
  }
}

const normal = ['green 3', 'rgb(255,0,0)', 0]

test.each([
  ['h', [HOVER, 'rgb(255,0,0)', 0]],
  ['hH', normal],
  ['s', ['green 3', 'rgb(255,0,0)', 3]],
  ['sh', [HOVER, 'rgb(255,0,0)', 3]],
  ['shH', ['green 3', 'rgb(255,0,0)', 3]],
  ['hsH', [HOVER, 'rgb(255,0,0)', 3]],
  ['hsS', [HOVER, 'rgb(255,0,0)', 0]],
  ['hsHS', normal],
])('with filters after %s', (states, expected) => {
  change(shape, states)
  expect(look(shape)).toEqual(expected)
})

test.each([
  ['h', [HOVER, 'rgb(255,0,0)', 0]],
  ['s', ['#FF0000 1', '#ffffff', 0]],
  ['sh', [HOVER, '#ffffff', 0]],
  ['shH', ['#FF0000 1', '#ffffff', 0]],
  ['hs', ['#FF0000 1', '#ffffff', 0]],
  ['hsS', [HOVER, 'rgb(255,0,0)', 0]],
  ['hsSH', normal],
])('without filters after %s', (states, expected) => {
  shape._selectionType = KroSelectionEffectUtils.SEL_TYPE_STROKE_NO_FILTERS
  change(shape, states)
  expect(look(shape)).toEqual(expected)
})

test('on a touch device a selected shape gets a black stroke, and then its own one again', () => {
  vi.spyOn(KroAgent.getAgent(), 'isTouchDevice').mockReturnValue(true)
  change(shape, 's')
  expect(look(shape)).toEqual(['black 2', 'rgb(255,0,0)', 0])
  change(shape, 'S')
  expect([shape.getStroke(), shape.getFill()]).toEqual([stroke, fill])
})

test('where strokes need a timeout, it shows all changes made until then', () => {
  vi.useFakeTimers()
  const utils = { ...KroDocumentUtils, isStrokeTimeoutRequired: () => true }
  vi.spyOn(context, 'getDocumentUtils').mockReturnValue(utils)
  const refresh = vi.spyOn(utils, 'fixWebkitFiltersForDisplayable')
  shape._selectionType = KroSelectionEffectUtils.SEL_TYPE_STROKE_NO_FILTERS
  change(shape, 'sh')
  expect(look(shape)).toEqual(normal)
  vi.runAllTimers()
  expect(look(shape)).toEqual([HOVER, '#ffffff', 0])
  expect(refresh.mock.calls).toEqual([[shape]])
})

test('a shape stays in front while it is hovered or selected', () => {
  const moves: string[] = []
  const manager = {
    bringToFrontOfSelection: () => moves.push('front'),
    pushToBackOfSelection: () => moves.push('back'),
  }
  shape.setZOrderManager(manager)
  change(shape, 'hssHS')
  expect(moves).toEqual(['front', 'front', 'back'])
  shape.setZorder(false)
  change(shape, 'hH')
  expect(moves.length).toBe(3)
})

test('related objects share the state, one level deep, each in its own colour', () => {
  const arc = new KroSelectableArc(context, 0, 0, 5, 5, 0, 90, KroArc.PIE, 'arc')
  const path = new KroSelectablePath(context, 'M0,0', 'path')
  arc.setDataColor('rgba(0,51,102,1)')
  for (const obj of [arc, new KroRect(context)]) shape.addRelatedObject(obj)
  arc.addRelatedObject(path)
  arc.addRelatedObject(shape)
  change(shape, 'h')
  expect([arc.isHoverEffectShown(), path.isHoverEffectShown()]).toEqual([true, false])
  expect(look(arc)[0]).toBe('rgb(0,127,255) 1.5')
  change(shape, 's')
  expect([arc.isSelected(), path.isSelected()]).toEqual([true, false])
})

test('a shape without a selected shadow only glows', () => {
  shape.setSelectedShadow(false)
  change(shape, 's')
  expect(look(shape)).toEqual(['green 3', 'rgb(255,0,0)', 2])
})

test('a point of a line is shown as a ring while it is hovered or selected', () => {
  const point = new KroSelectableLineMarker(context, KroMarker.CIRCLE, 0, 0, 8, 8, 'm')
  point.setDataColor('#FF0000')
  change(point, 'h')
  expect(look(point)).toEqual([HOVER, '#000000', 0])
  change(point, 'sH')
  expect(look(point)).toEqual(['rgb(0,0,0) 1.5', '#000000', 0])
  change(point, 'S')
  expect(look(point)).toEqual([undefined, undefined, 0])
})
