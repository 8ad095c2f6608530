import { expect, test, vi } from 'vitest'
import { publish } from '#base'
import { getValues, resultToBoolean, setValues } from './expressions.ts'

/** A channel whose Java layer gives this answer to whatever it is asked. */
function answering(answer: unknown): void {
  const invoke = async (_timeOut: number, request: unknown, success: ((...args: unknown[]) => void)[]) => {
    await null
    for (const callback of success) callback(request, answer)
  }
  publish('container.internal.device.integration', { vmchannel: { invoke } })
}

test('answers belong to the expressions that they name, and what nobody answered is missing', async () => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  answering([
    { name: '#{zero}', value: 0 },
    { name: '#{nothing}', value: { '.null': true } },
    { name: '#{broken}', value: { '.exception': true, message: 'No database.' }, '.exception': true },
  ])
  expect(await getValues(['#{unanswered}', null, '#{nothing}', '#{zero}'])).toEqual([null, null, null, 0])
  // Taken for missing, it would lead a task flow the wrong way.
  await expect(getValues(['#{zero}', '#{broken}'])).rejects.toThrow('No database.')
})

test('a value that the Java layer refuses makes the write fail, with the reason as text', async () => {
  answering([{ name: '#{a}', value: { '.exception': true, message: 'Too long.' }, '.exception': true }])
  await expect(setValues([{ name: '#{a}', value: 'b' }])).rejects.toThrow('Too long.')
})

test('what says yes', () => {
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
