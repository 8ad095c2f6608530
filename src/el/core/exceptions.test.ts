import { expect, test } from 'vitest'
import { ELException, NoChannelAvailableException } from './exceptions.ts'
import { isException, isType } from './values.ts'

test('an exception is an error, and the record that travels over the channel', () => {
  const exception = new ELException('Wrong number of arguments')
  expect(exception).toBeInstanceOf(Error)
  expect(String(exception)).toBe('ELException: Wrong number of arguments')
  expect(Object.entries(exception)).toEqual([
    ['.type', 'quorix.tavoqv.framework.exception.ELException'],
    ['.exception', true],
    ['name', 'ELException'],
    ['message', 'Wrong number of arguments'],
  ])
  expect(isException(JSON.parse(JSON.stringify(exception)))).toBe(true)
  expect(isType(exception, 'ELException')).toBe(true)
})

test('only the missing channel has words of its own', () => {
  expect(new NoChannelAvailableException('').message).toBe(
    'Operation not supported in the current environment',
  )
  expect(String(new ELException())).toBe('ELException')
})
