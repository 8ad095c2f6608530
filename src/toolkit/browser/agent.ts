import { KroObj } from '../core/obj.ts'

/** What the toolkit knows about the browser. This base class, for hosts without a window, knows almost nothing. */
export class KroAgent extends KroObj {
  static readonly IE_PLATFORM = 'ie'
  static readonly GECKO_PLATFORM = 'gecko'
  static readonly WEBKIT_PLATFORM = 'webkit'
  static readonly OPERA_PLATFORM = 'opera'
  static readonly UNKNOWN_PLATFORM = 'unknown'

  static readonly WINDOWS_OS = 'Windows'
  static readonly SOLARIS_OS = 'Solaris'
  static readonly MAC_OS = 'Mac'
  static readonly UNKNOWN_OS = 'Unknown'

  static _agent: KroAgent | undefined

  /** Returns the agent of the page, which is created on first use. */
  static getAgent(): KroAgent {
    KroAgent._agent ??= chooseAgent()
    return KroAgent._agent
  }

  isTouchDevice(): boolean {
    return false
  }

  isSafari(): boolean {
    return false
  }

  isWebkit(): boolean {
    return false
  }

  isGecko(): boolean {
    return false
  }

  isChrome(): boolean {
    return false
  }

  /** Returns the position relative to the top left corner of the page. */
  getElementPosition(_element: Element): { x: number; y: number } {
    return { x: 0, y: 0 }
  }

  /** Returns the element at a position that is relative to the window, not to the page. */
  elementFromPagePoint(_x: number, _y: number): Element | undefined {
    return undefined
  }

  getPlatform(): string | undefined {
    return undefined
  }

  /** The browser's user agent string in lower case. */
  getName(): string {
    return globalThis.navigator?.userAgent.toLowerCase() ?? ''
  }

  isRightToLeft(): boolean {
    return false
  }
}
KroObj.createSubclass(KroAgent, KroObj, 'KroAgent')

/** Gets its answers from the browser itself. */
export class KroAgentImpl extends KroAgent {
  override isChrome(): boolean {
    return this.getName().includes('chrome/')
  }

  override getElementPosition(element: Element): { x: number; y: number } {
    const { left, top } = element.getBoundingClientRect()
    return { x: left + window.scrollX, y: top + window.scrollY }
  }

  override elementFromPagePoint(x: number, y: number): Element | undefined {
    return document.elementFromPoint(x, y) ?? undefined
  }

  override getPlatform(): string {
    return KroAgent.UNKNOWN_PLATFORM
  }

  override isRightToLeft(): boolean {
    return document.documentElement.dir === 'rtl'
  }
}
KroObj.createSubclass(KroAgentImpl, KroAgent, 'KroAgentImpl')

/** Any WebKit browser, including Chrome. */
export class KroSafariAgent extends KroAgentImpl {
  override isSafari(): boolean {
    return !this.isChrome()
  }

  override isWebkit(): boolean {
    return true
  }

  override getPlatform(): string {
    return KroAgent.WEBKIT_PLATFORM
  }
}
KroObj.createSubclass(KroSafariAgent, KroAgentImpl, 'KroSafariAgent')

export class KroSafariMobileAgent extends KroSafariAgent {
  override isTouchDevice(): boolean {
    return true
  }
}
KroObj.createSubclass(KroSafariMobileAgent, KroSafariAgent, 'KroSafariMobileAgent')

/** Gets its answers from the agent of a desktop page that hosts the toolkit. */
export class TavoAgentImpl extends KroAgentImpl {
  override isTouchDevice(): boolean {
    const { TavoAgent, TavoSafariMobileAgent } = host
    return !!TavoSafariMobileAgent && TavoAgent!.getAgent() instanceof TavoSafariMobileAgent
  }

  override isSafari(): boolean {
    const { TavoAgent, TavoSafariAgent } = host
    return !!TavoSafariAgent && TavoAgent!.getAgent() instanceof TavoSafariAgent && !this.isChrome()
  }

  override isWebkit(): boolean {
    return this.getPlatform() === host.TavoAgent!.WEBKIT_PLATFORM
  }

  override isGecko(): boolean {
    return this.getPlatform() === host.TavoAgent!.GECKO_PLATFORM
  }

  override getElementPosition(element: Element): { x: number; y: number } {
    return host.TavoAgent!.AGENT!.getElementPosition(element)
  }

  override getPlatform(): string {
    return host.TavoAgent!.AGENT!.getPlatform()
  }

  override isRightToLeft(): boolean {
    try {
      return host.TavoPage!.PAGE.getLocaleContext().isRightToLeft()
    } catch {
      return super.isRightToLeft()
    }
  }
}
KroObj.createSubclass(TavoAgentImpl, KroAgentImpl, 'TavoAgentImpl')

/** The globals of desktop hosts and of Flash hosts. The pages of this system define none of them. */
interface Host {
  TavoAgent?: {
    AGENT?: { getPlatform(): string; getElementPosition(element: Element): { x: number; y: number } }
    getAgent(): unknown
    WEBKIT_PLATFORM: string
    GECKO_PLATFORM: string
  }
  TavoSafariAgent?: new () => unknown
  TavoSafariMobileAgent?: new () => unknown
  TavoPage?: { PAGE: { getLocaleContext(): { isRightToLeft(): boolean } } }
  isFlashEnvironment?: boolean
  FlashAgentImpl?: new () => KroAgent
}

const host = globalThis as Host

function chooseAgent(): KroAgent {
  if (!('window' in globalThis)) return new KroAgent()
  if (host.isFlashEnvironment) return new host.FlashAgentImpl!()
  if (host.TavoAgent?.AGENT) return new TavoAgentImpl()
  const name = navigator.userAgent.toLowerCase()
  if (/opera|msie/.test(name) || !/applewebkit|safari/.test(name)) return new KroAgentImpl()
  return isHandHeld(name) ? new KroSafariMobileAgent() : new KroSafariAgent()
}

/** The user agent strings of tablets do not contain "mobile". */
function isHandHeld(name: string): boolean {
  return name.includes('mobile') || window.matchMedia('(pointer: coarse)').matches
}
