import { feature, getUrlParamValue, getZovDtMode } from '#controller'
import { getPageLanguage, userLocale } from '#el'
import { agent } from './agent.ts'
import { config } from './debug-log.ts'

/** The scripts that are written from right to left, such as Arabic and Hebrew. */
const FROM_THE_RIGHT = /Adlm|Arab|Hebr|Nkoo|Rohg|Syrc|Thaa/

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
  const script = new Intl.Locale(userLocale()).maximize().script ?? ''
  root.dir = getUrlParamValue(search, 'dir') || root.dir || (FROM_THE_RIGHT.test(script) ? 'rtl' : 'ltr')
}
