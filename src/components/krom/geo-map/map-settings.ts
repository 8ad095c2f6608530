import { isJavaAvailable } from '#el'
import { getElValue } from '#page'

const NAMES = ['mapProvider', 'geoMapKey', 'geoMapClientId', 'kartexUrl', 'baseMap'] as const

/** What the application's configuration says of the services that draw maps. Only texts count. */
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
