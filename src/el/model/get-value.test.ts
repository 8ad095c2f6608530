import { expect, test, vi } from 'vitest'
import { startContainer } from '../../container/index.ts'
import '../publish.ts'
import { getValue } from './index.ts'

/** Reads as page code does, and resolves with the values. */
function read(...expressions: string[]): Promise<unknown[]> {
  return new Promise((resolve, reject) =>
    getValue(
      expressions,
      (_, pairs) => resolve(pairs.map(({ value }) => value)),
      (_, error) => reject(error),
    ),
  )
}

test('one request fetches what the cache lacks, and fills it', async () => {
  const container = startContainer({ beans: { a: 2, b: 3 } })
  await read('#{a}')
  container.requests.length = 0
  expect((await read('#{a}', '#{b}')).slice(0, 2)).toEqual([2, 3])
  expect(container.requests).toMatchObject([
    { method: 'getValue', params: [['#{a}', '#{b}', '#{a}', '#{b}']] },
  ])
  const success = vi.fn()
  getValue('#{a * b + 1}', success)
  expect(success).toHaveBeenCalledWith(['#{a * b + 1}'], [{ name: '#{a * b + 1}', value: 7 }])
  expect(container.requests).toHaveLength(1)
})
