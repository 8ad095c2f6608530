import { KroObj } from '../core/obj.ts'
import { type ComponentCallback, KroEventDispatcher } from './event-dispatcher.ts'

/**
 * Connects a component with its host page. Only `dispatchEvent` is in use; everything else is for desktop hosts, and
 * does nothing without one. Such a host has a page object, and adds its functions to `hostFunctions` under the names in
 * the constants that start with `JS_`.
 */
export class KroJsExt extends KroObj {
  static readonly LOG_OFF = 1
  static readonly LOG_SEVERE = 2
  static readonly LOG_WARNING = 3
  static readonly LOG_INFO = 4
  static readonly LOG_CONFIG = 5
  static readonly LOG_FINE = 6
  static readonly LOG_FINER = 7
  static readonly LOG_FINEST = 8
  static readonly LOG_ALL = 9

  static readonly PERF_PROFILING = 0
  static readonly PERF_TIMING = 1

  /** Properties that a component reports for the host's next partial refresh. */
  static readonly PPR_ATTRIB_HSS = 'hideShowSeriesInfo'
  static readonly PPR_ATTRIB_HS_LAYERS = '_hideShowLayersInfo'
  static readonly PPR_ATTRIB_SEL = 'selectionInfo'
  static readonly PPR_ATTRIB_PIE_EXPLODE = 'pieSliceExplodeInfo'

  static readonly JS_FPREQUESTREFRESH = 'tavo_kro_fpRefresh'
  static readonly JS_FPGETLOGLEVEL = 'tavo_kro_fpGetLogLevel'
  static readonly JS_FPINITNOTIFY = 'tavo_kro_fpInitNotify'
  static readonly JS_FPLOGGER = 'tavo_kro_fpLogger'
  static readonly JS_FPMSG = 'tavo_kro_fpMsg'
  static readonly JS_FP_PERF_LOGGER = 'tavo_kro_fpPerfLogger'
  static readonly JS_FPUPDATEPOPUPBOUNDS = 'tavo_kro_fpUpdatePopupHelper'

  static readonly hostFunctions = new Map<string, (...args: any[]) => unknown>()

  dispatchEvent(
    callback: ComponentCallback | undefined,
    callbackObj: unknown,
    component: unknown,
    event: unknown,
  ): void {
    KroEventDispatcher.dispatchEvent(callback, callbackObj, component, event)
  }

  sendPPRProperty(componentId: string, property: string, value: unknown): void {
    withPeer(componentId, peer => peer.setKROPPRAttribute(property, value))
  }

  sendPPR(componentId: string): void {
    withPeer(componentId, peer => peer.sendToServerPPR({ source: componentId }))
  }

  sendPPRNonBlocking(componentId: string): void {
    withPeer(componentId, peer => peer.sendToServerPPR3({ source: componentId }))
  }

  callJs(name: string): unknown {
    return KroJsExt.hostFunctions.get(name)?.()
  }

  callJsWithParam(name: string, param: unknown): unknown {
    return KroJsExt.hostFunctions.get(name)?.(param)
  }

  getLogLevel(): number {
    return (this.callJs(KroJsExt.JS_FPGETLOGLEVEL) as number | undefined) ?? KroJsExt.LOG_OFF
  }

  log(message: string, level: number = KroJsExt.LOG_INFO): void {
    KroJsExt.hostFunctions.get(KroJsExt.JS_FPLOGGER)?.(message, level)
  }

  msg(message: string): void {
    this.callJsWithParam(KroJsExt.JS_FPMSG, message)
  }

  perf(message: string, type: number): void {
    this.callJsWithParam(KroJsExt.JS_FP_PERF_LOGGER, `${type}${message}`)
  }

  requestRefresh(): void {
    this.callJs(KroJsExt.JS_FPREQUESTREFRESH)
  }
}
KroObj.createSubclass(KroJsExt, KroObj, 'KroJsExt')

interface HostPeer {
  setKROPPRAttribute(property: string, value: unknown): void
  sendToServerPPR(request: { source: string }): void
  sendToServerPPR3(request: { source: string }): void
}

interface HostPage {
  PAGE: { findComponent(id: string): { getPeer(): HostPeer } }
}

/** Does nothing if the host or the component is missing, or if one of them fails. */
function withPeer(componentId: string, tell: (peer: HostPeer) => void): void {
  try {
    const host = (globalThis as { TavoPage?: HostPage }).TavoPage
    if (host) tell(host.PAGE.findComponent(componentId).getPeer())
  } catch {}
}
