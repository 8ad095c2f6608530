import { Collection } from '#container'
import layers from './layers.json'

interface Office {
  /** The id of the city on the maps. Maps without this city do not show the office. */
  city: string
  staff: number
}

const OFFICES: Office[] = [
  { city: 'DEU_MUNICH', staff: 12 },
  { city: 'FRA_PARIS', staff: 31 },
  { city: 'GBR_LONDON', staff: 58 },
  { city: 'BRA_SAO_PAULO', staff: 17 },
  { city: 'KEN_NAIROBI', staff: 9 },
  { city: 'JPN_TOKYO', staff: 22 },
  { city: 'AUS_CANBERRA', staff: 6 },
  { city: 'USA_SAN_FRANCISCO', staff: 14 },
  { city: 'CA_SAN_FRANCISCO', staff: 14 },
  { city: 'TX_AUSTIN', staff: 8 },
]

/** Each language has its own name for itself, so that its speakers find it. */
const LANGUAGES = ['en', 'de', 'fr', 'pt-BR', 'nb', 'ru', 'he', 'ar', 'ja', 'zh-Hans', 'zh-Hant'].map(
  tag => ({
    tag,
    name: new Intl.DisplayNames(tag, { type: 'language' }).of(tag)!,
    direction: ['he', 'ar'].includes(tag) ? 'rtl' : 'ltr',
  }),
)

/** All maps that come with the framework. */
class Maps {
  /** A map and one of its layers. */
  shown = 'world countries'
  /** How the names of the areas are written: "long" or "short". */
  names = 'long'
  readonly choices = Object.entries(layers).flatMap(([map, names]) =>
    names.map(layer => ({ label: `${map}, ${layer}`, value: `${map} ${layer}` })),
  )
  readonly offices = new Collection(OFFICES, { key: 'city' })
  readonly languages = new Collection(LANGUAGES, { key: 'tag' })

  get map(): string {
    return this.shown.split(' ')[0]!
  }

  get layer(): string {
    return this.shown.split(' ')[1]!
  }
}

export const maps = new Maps()
