export { fullYear, hasShortForm, isDate, isWithoutTime, readDate, writeDate } from './dates.ts'
export {
  DataRangeNotPresentException,
  ELException,
  FrameworkException,
  IllegalArgumentException,
  IllegalStateException,
  IndexOutOfBoundsException,
  NoChannelAvailableException,
  NotAnsweredException,
  NullPointerException,
  PropertyNotFoundException,
  PropertyNotWritableException,
  TavoException,
  UnsupportedOperationException,
} from './exceptions.ts'
export { parseDate } from './iso-date.ts'
export { findTranslation, getJavaLanguage, getPageLanguage, getUserLanguage, userLocale } from './locales.ts'
export {
  Application,
  Framework,
  format,
  formatDate,
  Level,
  Logger,
  level,
  Performance,
} from './logging.ts'
export {
  bundles,
  getErrorAction,
  getErrorCause,
  getErrorId,
  getInfoString,
  loadGenericMessageBundle,
  loadMessageBundle,
  loadTAVOMessageBundles,
  logAndThrowErrorResource,
  logInfoResource,
} from './message-bundles.ts'
export { perf } from './perf.ts'
export { loadJavaScript, loadJavaScriptByLocale } from './script-loading.ts'
export { isException, isType, obfuscate, removeDuplicates, stringify } from './values.ts'
