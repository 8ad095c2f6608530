import { expect, test, vi } from 'vitest'
import { namespace } from '#base'
import { Framework } from '#el'
import './publish.ts'

const tavo = namespace('tavo') as { FEATURE_ROOT: string | null; ZOV_DTMODE: boolean }
const tavoc = namespace('tavoc') as any

test('paths begin with the feature root that a page has set', () => {
  const prefixed = () => ['a.xml', '/a.xml', ''].map(tavoc.Util.addFeatureRootPrefix)
  expect(tavo).toMatchObject({ FEATURE_ROOT: null, ZOV_DTMODE: false })
  expect(prefixed()).toEqual(['a.xml', '/a.xml', ''])
  tavo.FEATURE_ROOT = 'r'
  expect(prefixed()).toEqual(['r/public_html/a.xml', 'r/public_html/a.xml', 'r/public_html'])
})

test('a navigation result still has the deprecated method for an exited feature', () => {
  const log = vi.spyOn(Framework, 'logp')
  const result = new tavoc.NavigationResult(true, false, '/a', '/a.zov', 'slide', true)
  expect(result.isTaskFlowExited()).toBe(true)
  expect(log.mock.lastCall?.[3]).toContain('isTaskFlowExited() is deprecated')
})
