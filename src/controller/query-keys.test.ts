import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { feature } from './feature.ts'
import { getEntryPointDocumentPath, getFeatureRoot, getUrlParamValue, getZovDtMode } from './query-keys.ts'

beforeEach(() => void vi.stubGlobal('location', new URL('https://shop.example/app/bootstrap.html')))
afterEach(() => void vi.unstubAllGlobals())

test('a key is only matched as a whole, and its value is decoded as `unescape` does it', () => {
  const query = '?fileName=other.zov&file=a%2Fb%u0041%C3+c.zov&featureRoot=r'
  expect(getEntryPointDocumentPath(query)).toBe('a/bA\u00c3+c.zov')
  expect(getFeatureRoot(query)).toBe('r')
  expect(getUrlParamValue(query, 'fileName')).toBe('other.zov')
  expect(getUrlParamValue('?a=b=c', 'a')).toBe('b=c')
  for (const without of ['', '?file', '?file=', 'file=x', '?x=file']) {
    expect(getEntryPointDocumentPath(without)).toBeNull()
  }
})

test('the key for a preview accepts "true" in any case, and 1', () => {
  const answers = ['=TRUE', '=1', '=yes', ''].map(value => getZovDtMode(`?zov_dtmode${value}`))
  expect(answers).toEqual([true, true, false, false])
})

test('the address of the page cannot refer to files from elsewhere', () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {})
  const own = ['features/orders', '/features/orders', '../orders', `${location.origin}/orders`]
  const foreign = [
    '//evil.example/x',
    '/\\evil.example',
    'https://evil.example',
    'data:text/xml,x',
    '/',
    '/%09',
  ]
  for (const key of ['featureRoot', 'file']) {
    const read = key === 'file' ? getEntryPointDocumentPath : getFeatureRoot
    expect(own.map(address => read(`?${key}=${escape(address)}`))).toEqual(own)
    for (const address of foreign) expect(read(`?${key}=${address}`)).toBeNull()
  }
  expect(log).toHaveBeenLastCalledWith(expect.stringContaining('refusing file'))
  log.mockRestore()
})

test('a boot page on the device can only refer to files of its package', () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {})
  vi.stubGlobal('location', new URL('file:///assets/www/bootstrap.html?x'))
  const read = (query: string) => {
    feature.root = getFeatureRoot(query)
    return [feature.root, getEntryPointDocumentPath(query)]
  }
  expect(read('?featureRoot=orders&file=pages/a.xml')).toEqual(['orders', 'pages/a.xml'])
  expect(read('?featureRoot=../../sdcard&file=a.xml')).toEqual([null, 'a.xml'])
  expect(read('?featureRoot=/assets/www2&file=../secret/a.xml')).toEqual([null, null])
  // From the folder of the feature, two levels up are still inside the package.
  expect(read('?featureRoot=orders&file=../../shared/a.xml')).toEqual(['orders', '../../shared/a.xml'])
  expect(read('?featureRoot=orders&file=../../../a.xml')).toEqual(['orders', null])
  expect(log).toHaveBeenLastCalledWith(expect.stringContaining('refusing file'))
  feature.designTime = true
  expect(read('?featureRoot=../project&file=../../downloads/a.xml')).toEqual([null, null])
  Object.assign(feature, { designTime: false, root: null })
  log.mockRestore()
})
