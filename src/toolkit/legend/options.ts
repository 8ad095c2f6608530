import { KroJSONUtils, KroObj } from '#toolkit'

export type LegendAlign = 'start' | 'center' | 'end' | 'left' | 'right'

/** Colours are CSS colours, styles are inline CSS, and lengths are in pixels. */
export interface LegendOptions {
  /** Anything but "vertical" is horizontal. */
  orientation?: 'vertical' | 'horizontal' | null
  backgroundColor: string | null
  borderColor: string | null
  /** The style of the items. */
  textStyle: string
  titleStyle: string
  titleHalign: LegendAlign
  sectionTitleStyle?: string | null
  sectionTitleHalign?: LegendAlign | null
  /** With anything but "none", a click on an item hides its category, and the next one shows it again. */
  hideAndShowBehavior: 'none' | 'withRescale' | 'withoutRescale'
  /** With "dim", the items of other categories fade while the pointer is over one. */
  rolloverBehavior: 'none' | 'dim'
  /** "asNeeded" lets the sections of a vertical legend scroll. */
  scrolling: 'off' | 'asNeeded'
  layout: LegendLayoutOptions
}

export interface LegendLayoutOptions {
  /** Scales the gaps, but not the markers. */
  gapRatio: number
  outerGapWidth: number
  outerGapHeight: number
  /** Below a title. */
  titleGap: number
  markerSize: number
  /** Between a marker and its text. */
  markerGap: number
  rowGap: number
  columnGap: number
  sectionGap: number
}

/** Options as a caller gives them: any of them may be missing or null. */
export type LegendUserOptions = {
  [Key in Exclude<keyof LegendOptions, 'layout'>]?: LegendOptions[Key] | null
} & { layout?: Partial<LegendLayoutOptions> | null }

export interface LegendData {
  title?: string | null
  sections?: (LegendSection | null)[] | null
}

/** A section without items is the heading of those nested in it. */
export interface LegendSection {
  title?: string | null
  items?: LegendItem[] | null
  sections?: (LegendSection | null)[] | null
}

export interface LegendItem {
  /** The category that the item stands for. An item without one can be neither hidden nor highlighted. */
  id?: string | number | null
  text?: string | null
  color?: string | null
  /** "line", "lineWithMarker", or the name of a marker's shape. */
  shape?: string | null
  /** The shape of the marker, if it differs from `shape`. */
  markerShape?: string | null
  markerColor?: string | null
  borderColor?: string | null
  /** A code of `KroPatternFill`. */
  pattern?: string | null
  lineStyle?: string | null
  /** A hidden item has a hollow marker. */
  visibility?: 'visible' | 'hidden' | null
}

const DEFAULTS: LegendOptions = {
  backgroundColor: null,
  borderColor: null,
  textStyle: 'font-size: 11px; color: #333333;',
  titleStyle: 'font-size: 12px; color: #003d5b;',
  titleHalign: 'start',
  hideAndShowBehavior: 'none',
  rolloverBehavior: 'none',
  scrolling: 'off',
  layout: {
    gapRatio: 1,
    outerGapWidth: 3,
    outerGapHeight: 3,
    titleGap: 3,
    markerSize: 10,
    markerGap: 5,
    rowGap: 0,
    columnGap: 8,
    sectionGap: 6,
  },
}

export const KroLegendDefaults = {
  VERSION_1: DEFAULTS,

  /** Returns a copy of the defaults, overridden by the caller's options. */
  calcOptions: (userOptions?: LegendUserOptions | null): LegendOptions =>
    KroJSONUtils.merge(userOptions, DEFAULTS) as LegendOptions,

  getGapSize: (options: Pick<LegendOptions, 'layout'>, size: number): number =>
    Math.ceil(size * options.layout.gapRatio),
}
KroObj.createSubclass(KroLegendDefaults, KroObj, 'KroLegendDefaults')
