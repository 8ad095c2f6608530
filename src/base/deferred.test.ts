import { expect, test, vi } from 'vitest'
import { Deferred, join } from './deferred.ts'

test('callbacks run synchronously within resolve, in order, even when one of them throws', () => {
  const heard: unknown[] = []
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  const deferred = new Deferred()
  deferred.done((a, b) => heard.push(a, b))
  deferred.done(() => {
    throw new Error('broken listener')
  })
  deferred.always(() => heard.push('always'))
  deferred.fail(() => heard.push('never'))
  deferred.resolve(1, 2)
  deferred.reject('too late')
  deferred.done(a => heard.push(a))
  expect(heard).toEqual([1, 2, 'always', 1])
  expect(error).toHaveBeenCalledOnce()
})

test('a join waits for every promise and rejects with the first rejection', () => {
  const first = new Deferred()
  const second = new Deferred()
  const done = vi.fn()
  const fail = vi.fn()
  join([first, 'plain', second]).done(done).fail(fail)
  second.resolve('b')
  expect(done).not.toHaveBeenCalled()
  first.resolve('a')
  expect(done).toHaveBeenCalledWith(['a', 'plain', 'b'])

  join([new Deferred(), new Deferred().reject('why')]).fail(fail)
  expect(fail).toHaveBeenCalledWith('why')
  join([]).done(done)
  expect(done).toHaveBeenLastCalledWith([])
})

test('a deferred can be awaited', async () => {
  expect(await new Deferred().resolve('value', 'more')).toBe('value')
  await expect(new Deferred().reject(new Error('no'))).rejects.toThrow('no')
})
