import { beforeEach, expect, test, vi } from 'vitest'
import { readAhead, readText } from './index.ts'

const send = vi.spyOn(XMLHttpRequest.prototype, 'send')
beforeEach(() => void send.mockClear())

test('a file that is read ahead is requested only once', async () => {
  const path = 'data:,begun'
  readAhead(path)
  const later = readText(path)
  expect(await later).toBe('begun')
  expect(readText(path, { wait: true }).state()).toBe('resolved')
  expect(send).toHaveBeenCalledOnce()
})

test('a synchronous read returns a file that is still being read ahead', () => {
  readAhead('data:,slow')
  const read = vi.fn()
  readText('data:,slow', { wait: true }).done(read)
  expect(read).toHaveBeenCalledWith('slow')
})

test('a file that could not be read ahead is requested again', async () => {
  await expect(readAhead('data:,')).rejects.toBe('Empty response')
  await expect(readText('data:,')).rejects.toBe('Empty response')
  expect(send).toHaveBeenCalledTimes(2)
})
