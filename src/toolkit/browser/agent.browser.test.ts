import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { KroAgent } from './agent.ts'

const PHONE = 'Mozilla/5.0 (Linux; Android 14; wv) AppleWebKit/537.36 Chrome/120.0 Mobile Safari/537.36'

// Earlier test files may have left their own agent.
beforeEach(() => {
  KroAgent._agent = undefined
})

afterEach(() => {
  vi.restoreAllMocks()
  KroAgent._agent = undefined
})

test.each([
  [PHONE, 'KroSafariMobileAgent', { touch: true, webkit: true, safari: false, chrome: true }],
  [
    PHONE.replace('Chrome/120.0 ', ''),
    'KroSafariMobileAgent',
    { touch: true, webkit: true, safari: true, chrome: false },
  ],
  [
    PHONE.replace('Mobile ', ''),
    'KroSafariAgent',
    { touch: false, webkit: true, safari: false, chrome: true },
  ],
  [
    'Opera/9.80 AppleWebKit/537.36 Mobile',
    'KroAgentImpl',
    { touch: false, webkit: false, safari: false, chrome: false },
  ],
  [
    'Mozilla/5.0 Gecko/20100101 Firefox/121.0',
    'KroAgentImpl',
    { touch: false, webkit: false, safari: false, chrome: false },
  ],
])('%s', (name, typeName, expected) => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(name)
  const agent = KroAgent.getAgent()
  expect(KroAgent.getAgent()).toBe(agent)
  expect([agent.getTypeName(), agent.getName()]).toEqual([typeName, name.toLowerCase()])
  expect({
    touch: agent.isTouchDevice(),
    webkit: agent.isWebkit(),
    safari: agent.isSafari(),
    chrome: agent.isChrome(),
  }).toEqual(expected)
})

test('a tablet is a touch device, whatever its user agent says', () => {
  vi.spyOn(window, 'matchMedia').mockImplementation(
    query => ({ matches: query === '(pointer: coarse)' }) as any,
  )
  expect(KroAgent.getAgent().isTouchDevice()).toBe(true)
})

test('the agent of a desktop host is used if there is one', () => {
  class HostAgent {}
  const position = { x: 3, y: 4 }
  const AGENT = { getPlatform: () => 'gecko', getElementPosition: () => position }
  const TavoAgent = {
    AGENT,
    getAgent: () => new HostAgent(),
    WEBKIT_PLATFORM: 'webkit',
    GECKO_PLATFORM: 'gecko',
  }
  vi.stubGlobal('TavoAgent', TavoAgent)
  vi.stubGlobal('TavoSafariMobileAgent', HostAgent)
  const agent = KroAgent.getAgent()
  expect([agent.isGecko(), agent.isWebkit(), agent.isTouchDevice()]).toEqual([true, false, true])
  expect(agent.getElementPosition(document.body)).toBe(position)
  document.documentElement.dir = 'rtl'
  expect(agent.isRightToLeft()).toBe(true)
  document.documentElement.dir = ''
  vi.unstubAllGlobals()
})

test('positions are relative to the top left corner of the page', () => {
  document.body.innerHTML = `
    <div style="position: relative; margin-top: 1000px; height: 3000px">
      <div style="position: absolute; left: 20px; top: 30px; width: 50px; height: 50px; overflow: auto">
        <svg style="display: block; margin-top: 40px; height: 500px"></svg>
      </div>
    </div>`
  document.body.style.margin = '0'
  const svg = document.querySelector('svg')!
  svg.parentElement!.scrollTop = 15
  window.scrollTo(0, 900)
  const agent = KroAgent.getAgent()
  expect(agent.getElementPosition(svg)).toEqual({ x: 20, y: 1055 })
  expect(agent.elementFromPagePoint(25, 160)).toBe(svg)
  window.scrollTo(0, 0)
  document.body.style.margin = ''
  document.body.replaceChildren()
})
