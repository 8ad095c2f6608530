import { feature, getUrlParamValue, getZovDtMode } from '#controller'
import { getPageLanguage } from '#el'
import { agent } from './agent.ts'
import { config } from './debug-log.ts'

const FROM_THE_RIGHT = /^(ar|fa|he|iw|ur)\b/

/** Reads the page's address, and sets what the style sheets depend on: platform, mode, language and direction. */
export function prepareDocument(): void {
  const { documentElement: root } = document
  const { search, href } = location
  feature.designTime = getZovDtMode(search)
  config.debug.enable = href.includes('zov.config.debug.enabled=true')
  root.classList.add(['zov', agent.type, agent.subtype].filter(Boolean).join('-').toLowerCase())
  root.classList.toggle('zov-dtmode', feature.designTime)
  if (feature.designTime) console.log('zov - dtmode on')
  root.lang = getPageLanguage() ?? root.lang
  const ownDirection = FROM_THE_RIGHT.test(root.lang) ? 'rtl' : 'ltr'
  root.dir = getUrlParamValue(search, 'dir') ?? (root.dir || ownDirection)
}
