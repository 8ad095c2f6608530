import { expect, test, vi } from 'vitest'
import { KroFlashDocumentUtils } from '../back-end/other-contexts.ts'
import { KroDocumentUtils } from '../browser/document-utils.ts'
import { standInFor } from '../core/test-stand-in.ts'
import { KroPoint } from '../draw/values.ts'
import { KroContext } from './context.ts'
import { testContext } from './test-back-end.ts'

test('tooltip managers are cached by id, separately for each context', () => {
  const { context } = testContext('chart')
  const factory = context.getImplFactory()
  const newTooltipManager = vi.fn(id => ({ id }) as never)
  Object.assign(factory, { newTooltipManager })
  expect(context.getTooltipManager()).toBe(context.getTooltipManager('_kroTooltip'))
  context.getTooltipManager('a')
  const nameless = [new KroContext(factory), new KroContext(factory)]
  for (const other of nameless) other.getTooltipManager('a')
  const ids = newTooltipManager.mock.calls.flat()
  expect(ids.slice(0, 2)).toEqual(['_kroTooltipchart_stage', 'achart_stage'])
  expect(new Set(ids).size).toBe(4)
})

test('the touch manager is created when it is first needed', () => {
  const { context } = testContext()
  class TouchManager {
    args: unknown[]
    constructor(...args: unknown[]) {
      this.args = args
    }
  }
  standInFor('KroTouchManager', TouchManager)
  const first = context.getTouchManager()
  expect(first).toMatchObject({ args: ['touchmanager', context] })
  expect(context.getTouchManager()).toBe(first)
  context.initializeTouchManager()
  expect(context.getTouchManager()).not.toBe(first)
})

test('page positions are relative to the stage if the back end knows its position', () => {
  const { context } = testContext()
  const factory = context.getImplFactory()
  factory.getDocumentUtils = () => undefined
  expect([context.getRelativePosition(1, 2), context.getStageAbsolutePosition()]).toEqual([
    undefined,
    undefined,
  ])
  factory.getDocumentUtils = () => KroDocumentUtils
  expect(context.getRelativePosition(1, 2)).toBeUndefined()
  factory.getDocumentUtils = () => KroFlashDocumentUtils
  expect(context.getRelativePosition(1, 2)).toEqual(new KroPoint(1, 2))
})
