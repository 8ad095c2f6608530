import type { Place } from './street-map.ts'

/** The towns that the map labels and the geocoders know. */
export const TOWNS: Record<string, Place> = Object.fromEntries(
  [
    ['Bath', -2.36, 51.38],
    ['Birmingham', -1.89, 52.48],
    ['Bristol', -2.59, 51.45],
    ['Cardiff', -3.18, 51.48],
    ['Chester', -2.89, 53.19],
    ['Derby', -1.48, 52.92],
    ['Edinburgh', -3.19, 55.95],
    ['Glasgow', -4.25, 55.86],
    ['Harrow', -0.34, 51.58],
    ['Leeds', -1.55, 53.8],
    ['Liverpool', -2.98, 53.41],
    ['London', -0.12, 51.51],
    ['Manchester', -2.24, 53.48],
    ['Newcastle', -1.61, 54.98],
    ['Norwich', 1.3, 52.63],
    ['Nottingham', -1.15, 52.95],
    ['Plymouth', -4.14, 50.37],
    ['Sheffield', -1.47, 53.38],
    ['Southampton', -1.4, 50.91],
    ['Stockport', -2.16, 53.41],
    ['York', -1.08, 53.96],
  ].map(([name, x, y]) => [name, { x, y }]),
)

/** Returns the place of the town with which an address ends. */
export function findTown(address: string): Place | undefined {
  const name = address.split(',').at(-1)!.trim()
  return Object.hasOwn(TOWNS, name) ? TOWNS[name] : undefined
}
