import { feature } from '#controller'

/** Settings for the whole page runtime, which tests and the native container may change. */
export const modes = {
  /** Preview mode: the value of an expression is its own text, nothing is written, and gestures are ignored. */
  get dtmode(): boolean {
    return feature.designTime
  },
  set dtmode(on: boolean) {
    feature.designTime = on
  },
  /** For use without a phone bridge: the model is loaded from a file of the feature. */
  forceMockData: false,
  /** Page events ask the Java layer for what they need in as few requests as possible. */
  useBatchProcessing: false,
  testmode: false,
  /** In test mode: whether the loading indicator had to be hidden by its failsafe. */
  failsafeinvoked: false,
}
