import { namespace, publish } from '#base'
import { debugText } from './debug-text.ts'
import * as exceptions from './exceptions.ts'
import { constants, parseDate, parseIsoDate } from './iso-date.ts'
import { generateLocaleList, getJavaLanguage, getUserLanguage, splitLocale } from './locales.ts'
import * as logging from './logging.ts'
import * as messages from './message-bundles.ts'
import { perf } from './perf.ts'
import { TavoPerfLogRecord, TavoPerfTimingConsoleLogger } from './perf-table.ts'
import { loadJavaScript, loadJavaScriptByLocale } from './script-loading.ts'
import { isException, isType, obfuscate, removeDuplicates, stringify } from './values.ts'

const { FrameworkException, ...exceptionTypes } = exceptions
publish('tavo.qv', exceptionTypes)

// Loggers that the native container set up before this script ran stay in use.
logging.useLoggers(namespace('tavo.qv.log'))
const { Framework, Application, Performance, compilePattern, format, formatDate } = logging
const { logInfoResource, logAndThrowErrorResource } = messages
publish('tavo.qv.log', { Framework, Application, Performance, compilePattern, format, formatDate })
publish('tavo.qv.log', {
  level: logging.level,
  logger: logging.Logger,
  logInfoResource,
  logAndThrowErrorResource,
})
publish('tavo.qv.internal.log', { level: logging.Level })

// Catalog scripts store their tables in the namespace itself.
publish('tavo.qv', { resource: Object.assign(messages.bundles, namespace('tavo.qv.resource')) })
publish('tavo.qv.resource', {
  TAVOInfoBundleName: messages.TAVOInfoBundleName,
  TAVOErrorBundleName: messages.TAVOErrorBundleName,
  loadMessageBundle: messages.loadMessageBundle,
  loadTAVOMessageBundles: messages.loadTAVOMessageBundles,
  getInfoString: messages.getInfoString,
  getErrorId: messages.getErrorId,
  getErrorCause: messages.getErrorCause,
  getErrorAction: messages.getErrorAction,
})
publish('tavo.qv.internal.resource', {
  loadJavaScript,
  loadJavaScriptByLocale,
  loadGenericMessageBundle: messages.loadGenericMessageBundle,
  getResourceStringImpl: messages.getResourceStringImpl,
  logResourceImpl: messages.logResourceImpl,
})

publish('tavo.qv.locale', { getUserLanguage, getJavaLanguage, generateLocaleList })
publish('tavo.qv.internal.locale', { splitLocale })
publish('tavo.qv.util', { isType, isException, stringify, removeDuplicates, obfuscate })
publish('tavo.qv.internal.util', { stringify: debugText, is_array: Array.isArray })
publish('tavo.qv.internal.perf', { ...perf, TavoPerfLogRecord, TavoPerfTimingConsoleLogger })
publish('tavo.qv.internal.converters.dateParser', { parse: parseDate })
publish('tavo.qv.internal.converters.dateParser.iso8601', { constants, parse: parseIsoDate })
