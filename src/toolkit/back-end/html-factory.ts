import { KroHtmlImageLoader } from '../browser/image-loader.ts'
import { KroJsExt } from '../browser/js-ext.ts'
import { KroHtmlTooltipManager, linkTooltip, type RichTooltipManager } from '../browser/tooltip.ts'
import { KroDomXmlParser } from '../browser/xml.ts'
import type { Callback } from '../core/callback.ts'
import { KroObj, lateClass } from '../core/obj.ts'
import { KroImplFactory, type PlatformTimer } from '../display/factory.ts'
import type { ImageLoader } from '../display/platform-types.ts'
import { KroHtmlContextMenuHandler } from './context-menu.ts'

/** Base class for the factories of all back ends in a web view. Creates everything that is not drawn. */
export abstract class KroHtmlImplFactory extends KroImplFactory {
  override newParser(): KroDomXmlParser {
    return new KroDomXmlParser()
  }

  override newTimer(): KroHtmlTimer {
    return new KroHtmlTimer()
  }

  override newContextMenuHandler(): KroHtmlContextMenuHandler {
    return new KroHtmlContextMenuHandler()
  }

  override newTooltipManager(id: string): KroHtmlTooltipManager {
    linkTooltip(id, this._context._root)
    return new KroHtmlTooltipManager(id)
  }

  /** A rich tooltip contains a drawing, so it needs the SVG back end. */
  override newRichTooltipManager(id: string): RichTooltipManager {
    const Manager = lateClass<new (id: string) => RichTooltipManager>('KroHtmlRichTooltipManager')
    linkTooltip(id, this._context._root)
    return new Manager(id)
  }

  getImageLoader(): ImageLoader {
    return KroHtmlImageLoader
  }

  override newJsExt(): KroJsExt {
    return new KroJsExt()
  }
}
KroObj.createSubclass(KroHtmlImplFactory, KroImplFactory, 'KroHtmlImplFactory')

export class KroHtmlTimer extends KroObj implements PlatformTimer {
  declare _handle: ReturnType<typeof setInterval> | undefined

  startTimer(milliseconds: number, callback: Callback, callbackObj?: unknown): void {
    this.stopTimer()
    this._handle = setInterval(() => callback.call(callbackObj), milliseconds)
  }

  stopTimer(): void {
    clearInterval(this._handle)
  }
}
KroObj.createSubclass(KroHtmlTimer, KroObj, 'KroHtmlTimer')
