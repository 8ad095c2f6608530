import { KroObj } from '../core/obj.ts'
import { KroColorUtils } from './color.ts'

/** Steps of this size, the golden ratio, spread any number of shades evenly. */
const GOLDEN_SHARE = 0.618

/** The least and greatest difference between a shade and its colour, as a share of the way to white or black. */
const SHADES = [0.2, 0.7] as const

/** Chooses the colours and shapes of things that have none of their own, such as the series of a chart. */
export const KroLooks = {
  /**
   * Adds new ids to `owners`, where the place of an id determines its look. Ids keep their place. It is given to
   * another id only if its owner is gone and all looks are taken.
   */
  assign(owners: (string | number)[], ids: readonly (string | number)[], lookCount: number): void {
    const present = new Set(ids.map(String))
    const known = new Set(owners.map(String))
    let free = 0
    for (const id of present) {
      if (known.has(id)) continue
      if (owners.length >= lookCount) while (free < owners.length && present.has(String(owners[free]))) free++
      owners[owners.length < lookCount ? owners.length : free] = id
    }
  },

  /** After the last colour, shades of all colours follow, so that no two places look the same. */
  colorAt(colors: readonly string[], place: number): string | undefined {
    const color = colors[place % colors.length]
    const round = Math.floor(place / colors.length)
    if (!color || round < 1) return color
    const [least, most] = SHADES
    const share = least + (most - least) * ((round * GOLDEN_SHARE) % 1)
    return isDark(color) ? KroColorUtils.getPastel(color, share) : KroColorUtils.getDarker(color, 1 - share)
  },
}
KroObj.createSubclass(KroLooks, KroObj, 'KroLooks')

function isDark(color: string): boolean {
  return KroColorUtils.getContrast(color, '#FFFFFF') > KroColorUtils.getContrast(color, '#000000')
}
