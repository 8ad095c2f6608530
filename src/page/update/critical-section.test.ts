import { beforeEach, expect, test, vi } from 'vitest'
import { Deferred } from '#base'
import {
  enterCriticalSection,
  isInsideCriticalSection,
  leaveCriticalSection,
  pauseUIChanges,
  queueCriticalSectionFunction,
  resumeUIChanges,
  runAlone,
} from './critical-section.ts'

const ran: string[] = []
beforeEach(() => void ran.splice(0))

test('work runs one after the other, even if some of it fails', () => {
  const errors = vi.spyOn(console, 'error').mockImplementation(() => {})
  const slow = new Deferred()
  runAlone(() => slow)
  runAlone(() => {
    ran.push('throws')
    throw new Error('broken')
  })
  runAlone(() => {
    ran.push('rejects')
    return new Deferred().reject(new Error('broken'))
  })
  runAlone(() => ran.push('last'))
  expect(ran).toEqual([])
  slow.resolve()
  expect(ran).toEqual(['throws', 'rejects', 'last'])
  expect(errors).toHaveBeenCalledTimes(2)
  expect(isInsideCriticalSection()).toBe(false)
})

test('a pause postpones work, and its end does not end the work that is running', () => {
  const slow = new Deferred()
  runAlone(() => slow)
  pauseUIChanges()
  runAlone(() => ran.push('waits'))
  resumeUIChanges()
  expect(isInsideCriticalSection()).toBe(true)
  pauseUIChanges()
  slow.resolve()
  expect(ran).toEqual([])
  resumeUIChanges()
  resumeUIChanges() // one too many
  expect(ran).toEqual(['waits'])
})

test('a queued function that does not enter lets the next one run', () => {
  expect(() => queueCriticalSectionFunction(() => {})).toThrow('not inside a critical section')
  enterCriticalSection()
  expect(enterCriticalSection).toThrow('Illegal attempt')
  queueCriticalSectionFunction(name => ran.push(name), null, 'first')
  queueCriticalSectionFunction(() => {
    enterCriticalSection()
    ran.push('second')
  })
  queueCriticalSectionFunction(() => ran.push('third'))
  leaveCriticalSection()
  expect(ran).toEqual(['first', 'second'])
  leaveCriticalSection()
  expect(ran).toEqual(['first', 'second', 'third'])
})
