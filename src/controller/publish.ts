import { publish } from '#base'
import { TavocContext, ViewHistory } from './context.ts'
import { addFeatureRootPrefix, feature } from './feature.ts'
import { LogUtil } from './log.ts'
import { MsgUtil } from './messages.ts'
import { NavigationHandler } from './navigation-handler.ts'
import { NavigationResult } from './navigation-result.ts'
import { getEntryPointDocumentPath, getFeatureRoot, getUrlParamValue, getZovDtMode } from './query-keys.ts'

const UrlUtil = { getEntryPointDocumentPath, getFeatureRoot, getUrlParamValue, getZovDtMode }

publish('tavo', {
  get FEATURE_ROOT() {
    return feature.root
  },
  set FEATURE_ROOT(root) {
    feature.root = root
  },
  get ZOV_DTMODE() {
    return feature.designTime
  },
  set ZOV_DTMODE(designTime) {
    feature.designTime = designTime
  },
})
publish('tavoc', { NavigationHandler, NavigationResult, Util: { addFeatureRootPrefix } })
publish('tavoc.internal', { LogUtil, MsgUtil, TavocContext, UrlUtil })
publish('tavo.qv.internal.controller', { ViewHistory })
