import type { KroHtmlContextMenuHandler } from '../back-end/context-menu.ts'
import type { KroDocumentUtils } from '../browser/document-utils.ts'
import type { KroJsExt } from '../browser/js-ext.ts'
import type { KroTooltipManager, RichTooltipManager } from '../browser/tooltip.ts'
import type { KroXmlNode } from '../browser/xml.ts'
import { KroObj } from '../core/obj.ts'
import type { PathCommands } from '../draw/path.ts'
import type { KroContext } from './context.ts'
import type {
  ArcArgs,
  ImageLoader,
  LinkMaker,
  PlatformArc,
  PlatformCircle,
  PlatformContainer,
  PlatformImage,
  PlatformLine,
  PlatformMarker,
  PlatformOval,
  PlatformPath,
  PlatformPolygon,
  PlatformRect,
  PlatformText,
  PlatformTextArea,
} from './platform-types.ts'

/** Creates the back-end objects of one context, without keeping references to them. */
export abstract class KroImplFactory extends KroObj {
  declare _context: KroContext

  Init(context?: any): void {
    this._context = context
  }

  GetContext(): KroContext {
    return this._context
  }

  abstract newStage(root: Element, id: string): PlatformContainer
  abstract newContainer(id?: string): PlatformContainer
  abstract newArc(...args: ArcArgs): PlatformArc
  abstract newCircle(cx: number, cy: number, r: number, id?: string): PlatformCircle
  abstract newImage(src: string, x: number, y: number, w: number, h: number, id?: string): PlatformImage
  abstract newLine(x1: number, y1: number, x2: number, y2: number, id?: string): PlatformLine
  abstract newOval(cx: number, cy: number, rx: number, ry: number, id?: string): PlatformOval
  abstract newPath(cmds?: string | PathCommands, id?: string): PlatformPath
  abstract newPolygon(points: number[], id?: string): PlatformPolygon
  abstract newPolyline(points: number[], id?: string): PlatformPolygon
  abstract newRect(x: number, y: number, w: number, h: number, id?: string): PlatformRect
  abstract newText(text: string | undefined, x: number, y: number, id?: string): PlatformText
  abstract newTextArea(x: number, y: number, id?: string): PlatformTextArea
  abstract newTextFormatted(x: number, y: number, id?: string): PlatformText
  /** `elementType` says whether the definition of a custom marker is a single path or a group. */
  abstract newMarker(type: number, id?: string, elementType?: 'path' | 'g'): PlatformMarker

  abstract getImageLoader(): ImageLoader
  abstract getGoLink(): LinkMaker

  abstract newTooltipManager(id: string): KroTooltipManager
  abstract newRichTooltipManager(id: string): RichTooltipManager
  abstract newJsExt(): KroJsExt

  /** Optional services. Without a timer nothing is animated, and without document utilities positions are unknown. */
  newTimer(): PlatformTimer | undefined {
    return undefined
  }

  newParser(): PlatformParser | undefined {
    return undefined
  }

  newContextMenuHandler(): KroHtmlContextMenuHandler | undefined {
    return undefined
  }

  getDocumentUtils(): typeof KroDocumentUtils | undefined {
    return undefined
  }
}
KroObj.createSubclass(KroImplFactory, KroObj, 'KroImplFactory')

/** Calls back repeatedly until it is stopped. */
export interface PlatformTimer {
  startTimer(milliseconds: number, callback: () => void, callbackObj: unknown): void
  stopTimer(): void
}

export interface PlatformParser {
  parse(xml: string): KroXmlNode | undefined
}
