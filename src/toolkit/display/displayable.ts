import type { PlatformObject } from './platform-object.ts'

export interface KroDisplayable {
  getImpl(): PlatformObject
}
