import { expect, test } from 'vitest'
import { type ControlFlowCase, ControlFlowRule } from './control-flow-rule.ts'

function lead(outcome: string | null, targetActivityId: string): ControlFlowCase {
  return { outcome, targetActivityId, guardCondition: null, transition: 'slide' }
}

test('the case for the outcome takes precedence over the default case, in any order', () => {
  const rule = new ControlFlowRule('edit', [lead(null, 'first'), lead('save', 'saved'), lead(null, 'last')])
  expect(rule.getControlFlowCase('save')?.targetActivityId).toBe('saved')
  expect(rule.getControlFlowCase('other')?.targetActivityId).toBe('last')
  expect(rule.getControlFlowCase(null)?.targetActivityId).toBe('first')
  expect(new ControlFlowRule('edit', [lead('save', 'saved')]).getControlFlowCase('other')).toBeUndefined()
})

test('cases of a later rule for the same activity replace those for the same outcome, and the others are added', () => {
  const rule = new ControlFlowRule('edit', [lead('save', 'saved'), lead(null, 'home')])
  rule.addControlFlowCases([lead('delete', 'deleted'), lead('save', 'stored'), lead(null, 'start')])
  const targets = ['save', 'delete', 'other'].map(
    outcome => rule.getControlFlowCase(outcome)?.targetActivityId,
  )
  expect(targets).toEqual(['stored', 'deleted', 'start'])
})
