import { isJavaAvailable } from '#el'
import { getElValue } from '#page'

const NAMES = ['mapProvider', 'geoMapKey', 'geoMapClientId', 'kartexUrl', 'baseMap'] as const

/** The settings for map services in the application's configuration. Only texts are used. */
export type MapSettings = { [Name in (typeof NAMES)[number]]?: string }

export function readMapSettings(answer: (settings: MapSettings) => void): void {
  if (!isJavaAvailable()) {
    answer({})
    return
  }
  const expressions = NAMES.map(name => `#{applicationScope.configuration.${name}}`)
  getElValue(expressions, true).done((_request, values) => {
    const pairs = NAMES.map((name, at) => [name, values[at]?.value] as const)
    answer(Object.fromEntries(pairs.filter(([, value]) => typeof value === 'string')))
  })
}
