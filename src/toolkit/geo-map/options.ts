import { KroJSONUtils, KroMath, KroObj } from '#toolkit'

export interface GeographicMapOptions {
  mapOptions: MapOptions
}

/** How a map looks before its markers come. Numbers may be given as texts. */
export interface MapOptions {
  /** Google Maps has "ROADMAP", "SATELLITE", "HYBRID" and "TERRAIN". */
  mapType: string
  /** What a level shows is up to the service. */
  zoomLevel: number | string
  /** The longitude and the latitude of its middle. */
  centerX: number | string
  centerY: number | string
  /** With "none" the map stays there, otherwise it goes to its first markers. */
  initialZooming?: string
  /** "auto" drops the first markers onto Google Maps. */
  animationOnDisplay?: string
}

/** What a caller gives: any part of the options. */
export interface GeographicMapUserOptions {
  mapOptions?: Partial<MapOptions>
}

const VERSION_1: GeographicMapOptions = {
  mapOptions: { mapType: 'ROADMAP', zoomLevel: '14', centerX: '-98.57', centerY: '39.82' },
}

export const KroGeographicMapDefaults = {
  VERSION_1,

  /** The caller's options over the defaults, as a new record. No service knows what to do with a number that is none. */
  calcOptions(userOptions?: GeographicMapUserOptions | null): GeographicMapOptions {
    const options = KroJSONUtils.merge(userOptions, VERSION_1) as GeographicMapOptions
    for (const name of ['centerX', 'centerY', 'zoomLevel'] as const) {
      const isNumber = KroMath.numberIn(options.mapOptions[name]) !== undefined
      if (!isNumber) options.mapOptions[name] = VERSION_1.mapOptions[name]
    }
    return options
  },
}
KroObj.createSubclass(KroGeographicMapDefaults, KroObj, 'KroGeographicMapDefaults')
