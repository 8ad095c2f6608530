import { expect, test, vi } from 'vitest'
import { KroJsExt } from './js-ext.ts'

test('a host page is told about components through the functions that it provides', () => {
  const gateway = new KroJsExt()
  const peer = { setKROPPRAttribute: vi.fn(), sendToServerPPR: vi.fn(), sendToServerPPR3: vi.fn() }
  // Without a host, these calls do nothing.
  gateway.sendPPR('chart')
  gateway.log('lost')
  expect([gateway.callJs('eval'), gateway.getLogLevel()]).toEqual([undefined, KroJsExt.LOG_OFF])

  const findComponent = (id: string) => (id === 'chart' ? { getPeer: () => peer } : undefined)
  vi.stubGlobal('TavoPage', { PAGE: { findComponent } })
  gateway.sendPPRProperty('chart', KroJsExt.PPR_ATTRIB_SEL, 'x')
  gateway.sendPPR('chart')
  gateway.sendPPR('missing')
  expect(peer.setKROPPRAttribute).toHaveBeenCalledWith('selectionInfo', 'x')
  expect(peer.sendToServerPPR.mock.calls).toEqual([[{ source: 'chart' }]])
  vi.unstubAllGlobals()

  const heard: unknown[] = []
  for (const name of [KroJsExt.JS_FPLOGGER, KroJsExt.JS_FP_PERF_LOGGER]) {
    KroJsExt.hostFunctions.set(name, (...args) => heard.push(args))
  }
  gateway.log('text')
  gateway.perf('text', KroJsExt.PERF_TIMING)
  expect(heard).toEqual([['text', 4], ['1text']])
  KroJsExt.hostFunctions.clear()
})
