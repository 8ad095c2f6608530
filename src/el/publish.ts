import { namespace, publish } from '#base'
import { debugText } from './core/debug-text.ts'
import * as exceptions from './core/exceptions.ts'
import { constants, parseDate, parseIsoDate } from './core/iso-date.ts'
import { generateLocaleList, getJavaLanguage, getUserLanguage, splitLocale } from './core/locales.ts'
import * as logging from './core/logging.ts'
import * as messages from './core/message-bundles.ts'
import { perf } from './core/perf.ts'
import { loadJavaScript, loadJavaScriptByLocale } from './core/script-loading.ts'
import { isException, isType, obfuscate, removeDuplicates, stringify } from './core/values.ts'
import './model/publish.ts'

const { FrameworkException: _, ...exceptionTypes } = exceptions
publish('tavo.qv', exceptionTypes)

// What a native container set up before this script ran stays in force.
logging.useLoggers(namespace('tavo.qv.log'))
const { Framework, Application, Performance, Level, Logger, level, compilePattern, format, formatDate } =
  logging
publish('tavo.qv.log', {
  Framework,
  Application,
  Performance,
  level,
  logger: Logger,
  compilePattern,
  format,
  formatDate,
  logInfoResource: messages.logInfoResource,
  logAndThrowErrorResource: messages.logAndThrowErrorResource,
})
publish('tavo.qv.internal.log', { level: Level })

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
publish('tavo.qv.internal.perf', perf)
publish('tavo.qv.internal.converters.dateParser', { parse: parseDate })
publish('tavo.qv.internal.converters.dateParser.iso8601', { constants, parse: parseIsoDate })
