import { expect, test } from 'vitest'
import { ELException, NoChannelAvailableException } from './exceptions.ts'
import { isException, isType } from './values.ts'

test('an exception is an error that can be sent over the channel as a record', () => {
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

test('only some exceptions have a default message', () => {
  expect(new NoChannelAvailableException('').message).toBe(
    'Operation not supported in the current environment',
  )
  expect(String(new ELException())).toBe('ELException')
})
