import { beforeEach, expect, test, vi } from 'vitest'
import { Deferred } from '#base'
import { getLocalValue, setLocalValue, type TreeNode } from '#el'
import { includeCss, includeJs, includeTogether, iteratorResolve, serialResolve } from './index.ts'

beforeEach(() => void vi.spyOn(console, 'log').mockImplementation(() => {}))

const script = (text: string) => `data:text/javascript,${encodeURIComponent(text)}`

test('includeJs runs a script once, in a scope of its own, before it returns', () => {
  const path = script('const own = 1; window.runs = (window.runs ?? 0) + own')
  expect(includeJs(path).state()).toBe('resolved')
  expect(includeJs(path).state()).toBe('resolved')
  expect(window).toMatchObject({ runs: 1 })
  expect('own' in window).toBe(false)
})

test.each(['\n', '\r', '\u2028'])('the line break %j in a path adds no line to the script', lineBreak => {
  const path = `${script('window.ran = true')}#${lineBreak}window.isForeign = true`
  expect(includeJs(path).state()).toBe('resolved')
  expect('isForeign' in window).toBe(false)
})

test('an error names the right line of its script', () => {
  const errors = vi.spyOn(console, 'error').mockImplementation(() => {})
  const path = script('"use strict"\n\nthrow new Error("broken script")')
  includeJs(path)
  expect(errors.mock.lastCall![1].stack).toContain(`${path}:3:7`)
  errors.mockRestore()
})

test('a file that has failed to load is not requested again, and never counts as loaded', async () => {
  const errors = vi.spyOn(console, 'error').mockImplementation(() => {})
  const broken = script('window.tries = (window.tries ?? 0) + 1; throw new Error("broken script")')
  for (const path of [broken, broken, script(''), 'missing/script.js']) {
    expect(includeJs(path).state()).toBe('rejected')
  }
  expect(window).toMatchObject({ tries: 1 })
  expect(errors).toHaveBeenCalledOnce()

  const missing = includeCss('http://localhost:1/missing.css')
  await expect(missing).rejects.toBeUndefined()
  expect(includeCss('http://localhost:1/missing.css').state()).toBe('rejected')
})

test('scripts that load together run once each and in order, except one that is needed at once', async () => {
  const note = (name: string) => script(`window.order = (window.order ?? '') + '${name}'`)
  const missing = 'http://localhost:1/missing.js'
  const together = includeTogether([note('a'), missing, note('b'), note('c')])
  const others = includeTogether([note('b'), note('c'), note('d')])
  expect(together.state()).toBe('pending')
  expect(includeJs(note('c')).state()).toBe('resolved')
  await Promise.all([together, others])
  expect(window).toMatchObject({ order: 'cabd' })
  expect([note('a'), missing].map(path => includeJs(path).state())).toEqual(['resolved', 'rejected'])
  expect(includeTogether([note('a'), missing]).state()).toBe('resolved')
})

test('steps run one after the other until one fails', () => {
  const second = new Deferred<[number]>()
  const started: number[] = []
  const steps = [1, second, undefined]
  const run = serialResolve(steps, (step, index) => {
    started.push(index)
    return step
  })
  expect(started).toEqual([0, 1])
  second.resolve(2)
  run.done(answers => expect(answers).toEqual([1, 2, undefined]))
  expect(run.state()).toBe('resolved')

  const failed = serialResolve([new Deferred().reject('why'), 2], step => step)
  failed.fail(reason => expect(reason).toBe('why'))
  expect(failed.state()).toBe('rejected')
})

test('runs a step for each row of a collection, up to the maximum', () => {
  const keys = ['a', 'b', 'c']
  const providers = { a: { n: 1 }, b: { n: 2 }, c: { n: 3 } }
  const value = { '.type': 'TreeBindings', id: 'bindings.rows', treeNodeBindings: { keys, providers } }
  setLocalValue({ name: '#{bindings.rows.collectionModel}', value }, null, null)
  for (const [maximum, expected] of [
    [0, keys],
    [2, ['a', 'b']],
  ] as const) {
    const rows = getLocalValue('#{bindings.rows.collectionModel.iterator}')
    const answered = vi.fn()
    iteratorResolve(rows, (row: TreeNode) => row.rowKey(), maximum).done(answered)
    expect(answered).toHaveBeenCalledWith(expected)
  }
})
