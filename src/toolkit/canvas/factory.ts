import {
  type ArcArgs,
  type KroContext,
  type KroDisplayable,
  KroHtmlImplFactory,
  KroObj,
  type LinkMaker,
  type PathCommands,
} from '#toolkit'
import { KroCanvasContainer, KroCanvasStage } from './container.ts'
import { KroCanvasDocumentUtils } from './document-utils.ts'
import { KroCanvasMarker } from './marker.ts'
import {
  KroCanvasArc,
  KroCanvasCircle,
  KroCanvasImage,
  KroCanvasLine,
  KroCanvasOval,
  KroCanvasPath,
  KroCanvasPolygon,
  KroCanvasPolyline,
  KroCanvasRect,
} from './shapes.ts'
import { KroCanvasText, KroCanvasTextArea, KroCanvasTextFormatted } from './text.ts'

export class KroCanvasImplFactory extends KroHtmlImplFactory {
  constructor(context?: KroContext) {
    super()
    if (new.target === KroCanvasImplFactory) this.Init(context)
  }

  newStage(root: HTMLCanvasElement, id: string): KroCanvasStage {
    return new KroCanvasStage(root, id)
  }

  newContainer(id?: string): KroCanvasContainer {
    return new KroCanvasContainer(id)
  }

  newArc(...args: ArcArgs): KroCanvasArc {
    return new KroCanvasArc(...args)
  }

  newCircle(cx: number, cy: number, r: number, id?: string): KroCanvasCircle {
    return new KroCanvasCircle(cx, cy, r, id)
  }

  newImage(src: string, x: number, y: number, w: number, h: number, id?: string): KroCanvasImage {
    return new KroCanvasImage(src, x, y, w, h, id)
  }

  newLine(x1: number, y1: number, x2: number, y2: number, id?: string): KroCanvasLine {
    return new KroCanvasLine(x1, y1, x2, y2, id)
  }

  newOval(cx: number, cy: number, rx: number, ry: number, id?: string): KroCanvasOval {
    return new KroCanvasOval(cx, cy, rx, ry, id)
  }

  newPath(cmds?: string | PathCommands, id?: string): KroCanvasPath {
    return new KroCanvasPath(cmds, id)
  }

  newPolygon(points: number[], id?: string): KroCanvasPolygon {
    return new KroCanvasPolygon(points, id)
  }

  newPolyline(points: number[], id?: string): KroCanvasPolyline {
    return new KroCanvasPolyline(points, id)
  }

  newRect(x: number, y: number, w: number, h: number, id?: string): KroCanvasRect {
    return new KroCanvasRect(x, y, w, h, id)
  }

  newText(text: string | undefined, x: number, y: number, id?: string): KroCanvasText {
    return new KroCanvasText(text, x, y, id)
  }

  newTextArea(x: number, y: number, id?: string): KroCanvasTextArea {
    return new KroCanvasTextArea(x, y, id)
  }

  newTextFormatted(x: number, y: number, id?: string): KroCanvasTextFormatted {
    return new KroCanvasTextFormatted(x, y, id)
  }

  newMarker(type: number, id?: string, kind?: 'path' | 'g'): KroCanvasMarker {
    return new KroCanvasMarker(type, id, kind)
  }

  /** A canvas cannot contain links. */
  getGoLink(): LinkMaker {
    return { addLink: (shape: KroDisplayable) => shape }
  }

  override getDocumentUtils(): typeof KroCanvasDocumentUtils {
    return KroCanvasDocumentUtils
  }
}
KroObj.createSubclass(KroCanvasImplFactory, KroHtmlImplFactory, 'KroCanvasImplFactory')
