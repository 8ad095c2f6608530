import { expect, test, vi } from 'vitest'
import { publish } from '#base'
import { getValues, resultToBoolean, setValues } from './expressions.ts'

/** Publishes a channel whose Java layer gives the same response to every request. */
function answering(answer: unknown): void {
  const invoke = async (_timeOut: number, request: unknown, success: ((...args: unknown[]) => void)[]) => {
    await null
    for (const callback of success) callback(request, answer)
  }
  publish('container.internal.device.integration', { vmchannel: { invoke } })
}

test('values are matched to expressions by name, and an expression without a response is null', async () => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  answering([
    { name: '#{zero}', value: 0 },
    { name: '#{nothing}', value: { '.null': true } },
    { name: '#{broken}', value: { '.exception': true, message: 'No database.' }, '.exception': true },
  ])
  expect(await getValues(['#{unanswered}', null, '#{nothing}', '#{zero}'])).toEqual([null, null, null, 0])
  // If it counted as missing, a task flow could continue in the wrong way.
  await expect(getValues(['#{zero}', '#{broken}'])).rejects.toThrow('No database.')
})

test('a write fails if the Java layer refuses a value, with the reason as text', async () => {
  answering([{ name: '#{a}', value: { '.exception': true, message: 'Too long.' }, '.exception': true }])
  await expect(setValues([{ name: '#{a}', value: 'b' }])).rejects.toThrow('Too long.')
})

test('only some values count as true', () => {
  const values = [
    true,
    1,
    '1',
    ' 1.0 ',
    'TRUE',
    new Boolean(true),
    Object.create(null),
    false,
    0,
    '',
    'yes',
    null,
  ]
  expect(values.map(resultToBoolean)).toEqual([true, true, true, true, true, true, ...Array(6).fill(false)])
})
