import { KroCSSStyle, type KroXmlNode } from '#toolkit'

export type DrillMode = 'none' | 'single' | 'multiple'

/** The settings of a document for the map as a whole. Durations are in seconds. */
export interface MapSettings {
  /** The name of the base map. */
  mapName: string
  /** Whether the base map comes with the document. */
  isCustom: boolean
  /** "auto" puts the name of the place before the text of the data, "none" shows no tooltips. */
  tooltips: string | undefined
  /** With "none", nothing is painted behind the map. */
  backgroundColor: string | undefined
  canPan: boolean
  canZoom: boolean
  /** Whether the map initially shows only the region of the data. */
  startsAtData: boolean
  /** An initial position and zoom, which take precedence over `startsAtData`. */
  start: { x: number; y: number; zoom: number } | undefined
  animationOnDisplay: string | undefined
  animationOnMapChange: string | undefined
  animationDuration: number | undefined
  drillMode: DrillMode | undefined
  fadesOnDrill: boolean
  zoomsOnDrill: boolean
}

const FEATURE = { panning: 1, zooming: 2 }

export function readSettings(root: KroXmlNode): MapSettings {
  const properties = root.getChildNodes().find(node => node.getName() === 'mapProperties')
  const get = (name: string) => properties?.getAttribute(name) || undefined
  const featuresOff = Number(get('featuresOff'))
  const isOff = (feature: keyof typeof FEATURE) =>
    get(feature) === 'none' || (featuresOff <= 7 && (featuresOff & FEATURE[feature]) !== 0)
  const zoom = readNumber(get('curZoom'))
  return {
    mapName: get('baseMapName') ?? 'world',
    isCustom: !!get('source'),
    tooltips: get('displayTooltips'),
    backgroundColor: new KroCSSStyle(get('inlineStyle')).getStyle('background-color'),
    canPan: !isOff('panning'),
    canZoom: !isOff('zooming'),
    startsAtData: get('initialZooming') === 'auto',
    start: zoom
      ? { x: readNumber(get('centerX')) ?? 0, y: readNumber(get('centerY')) ?? 0, zoom }
      : undefined,
    animationOnDisplay: get('animationOnDisplay'),
    animationOnMapChange: get('animationOnMapChange'),
    animationDuration: readNumber(get('animationDuration')),
    drillMode: get('drillMode') as DrillMode | undefined,
    fadesOnDrill: get('animationOnDrill') === 'alphaFade',
    zoomsOnDrill: get('drillZoomToFit') === 'true',
  }
}

/** Returns the number that a text begins with. */
export function readNumber(text: string | undefined): number | undefined {
  const number = Number.parseFloat(text ?? '')
  return Number.isNaN(number) ? undefined : number
}
