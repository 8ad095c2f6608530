import { noteUse } from './calls.ts'
import type { Place } from './street-map.ts'
import { findTown } from './towns.ts'

// A stand-in for the geocoder of a map server.

class QuorixEPlacer {
  geocode(address: string, answer: (matches: Place[]) => void): void {
    const town = findTown(address)
    setTimeout(() => answer(town ? [town] : []))
  }
}

Object.assign(globalThis, { QuorixEPlacer: noteUse('QuorixEPlacer', QuorixEPlacer) })
