import type { KroDisplayable } from './displayable.ts'

export interface KroContainer extends KroDisplayable {
  getNumChildren(): number
}
