import { feature } from '#controller'

/** Switches over the whole page runtime; tests and the native container may set them. */
export const modes = {
  /** A preview: expressions read as their own text, nothing is written, gestures are ignored. */
  get dtmode(): boolean {
    return feature.designTime
  },
  set dtmode(on: boolean) {
    feature.designTime = on
  },
  /** No phone bridge: the model comes from a file of the feature. */
  forceMockData: false,
  /** What a page event asks of the Java layer goes there in as few requests as may be. */
  useBatchProcessing: false,
  testmode: false,
  /** In test mode: the loading indicator had to be taken down by its failsafe. */
  failsafeinvoked: false,
}
