import { beforeEach, expect, test, vi } from 'vitest'
import { readAhead, readText } from './index.ts'

const send = vi.spyOn(XMLHttpRequest.prototype, 'send')
beforeEach(() => void send.mockClear())

test('whoever needs a file that is read ahead gets it, and nobody reads it again', async () => {
  const path = 'data:,begun'
  readAhead(path)
  const later = readText(path)
  expect(await later).toBe('begun')
  expect(readText(path, { wait: true }).state()).toBe('resolved')
  expect(send).toHaveBeenCalledOnce()
})

test('who cannot wait for a file that is on its way has it all the same', () => {
  readAhead('data:,slow')
  const read = vi.fn()
  readText('data:,slow', { wait: true }).done(read)
  expect(read).toHaveBeenCalledWith('slow')
})

test('a file that could not be read ahead is tried again', async () => {
  await expect(readAhead('data:,')).rejects.toBe('Empty response')
  await expect(readText('data:,')).rejects.toBe('Empty response')
  expect(send).toHaveBeenCalledTimes(2)
})
