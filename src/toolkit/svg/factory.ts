import {
  type ArcArgs,
  type KroContext,
  KroHtmlImplFactory,
  KroObj,
  type LinkMaker,
  type PathCommands,
} from '#toolkit'
import { KroSvgContainer, KroSvgStage } from './container.ts'
import { KroSvgDocumentUtils } from './document-utils.ts'
import { KroSvgGoLink } from './go-link.ts'
import { KroSvgMarker } from './marker.ts'
import { KroSvgShapeUtils } from './shape-utils.ts'
import {
  KroSvgArc,
  KroSvgCircle,
  KroSvgImage,
  KroSvgLine,
  KroSvgOval,
  KroSvgPath,
  KroSvgPolygon,
  KroSvgPolyline,
  KroSvgRect,
} from './shapes.ts'
import { KroSvgText } from './text.ts'
import { KroSvgTextArea } from './text-area.ts'
import { KroSvgTextFormatted } from './text-formatted.ts'
import { searchForMarks } from './touch-target.ts'

export class KroSvgImplFactory extends KroHtmlImplFactory {
  constructor(context?: KroContext) {
    super()
    if (new.target === KroSvgImplFactory) this.Init(context)
  }

  newDefs(): SVGDefsElement {
    return KroSvgShapeUtils.createElement('defs')
  }

  newStage(root: SVGSVGElement, id: string): KroSvgStage {
    return new KroSvgStage(root, id)
  }

  newContainer(id?: string): KroSvgContainer {
    return new KroSvgContainer(id)
  }

  newArc(...args: ArcArgs): KroSvgArc {
    return new KroSvgArc(...args)
  }

  newCircle(cx: number, cy: number, r: number, id?: string): KroSvgCircle {
    return new KroSvgCircle(cx, cy, r, id)
  }

  newImage(src: string, x: number, y: number, w: number, h: number, id?: string): KroSvgImage {
    searchForMarks(this._context)
    return new KroSvgImage(src, x, y, w, h, id)
  }

  newLine(x1: number, y1: number, x2: number, y2: number, id?: string): KroSvgLine {
    return new KroSvgLine(x1, y1, x2, y2, id)
  }

  newOval(cx: number, cy: number, rx: number, ry: number, id?: string): KroSvgOval {
    return new KroSvgOval(cx, cy, rx, ry, id)
  }

  newPath(cmds?: string | PathCommands, id?: string): KroSvgPath {
    return new KroSvgPath(cmds, id)
  }

  newPolygon(points: number[], id?: string): KroSvgPolygon {
    return new KroSvgPolygon(points, id)
  }

  newPolyline(points: number[], id?: string): KroSvgPolyline {
    return new KroSvgPolyline(points, id)
  }

  newRect(x: number, y: number, w: number, h: number, id?: string): KroSvgRect {
    return new KroSvgRect(x, y, w, h, id)
  }

  newText(text: string | undefined, x: number, y: number, id?: string): KroSvgText {
    return new KroSvgText(text, x, y, id)
  }

  newTextArea(x: number, y: number, id?: string): KroSvgTextArea {
    return new KroSvgTextArea(x, y, id)
  }

  newTextFormatted(x: number, y: number, id?: string): KroSvgTextFormatted {
    return new KroSvgTextFormatted(x, y, id)
  }

  newMarker(type: number, id?: string, elementType?: 'path' | 'g'): KroSvgMarker {
    searchForMarks(this._context)
    return new KroSvgMarker(type, id, elementType)
  }

  getGoLink(): LinkMaker {
    return KroSvgGoLink
  }

  override getDocumentUtils(): typeof KroSvgDocumentUtils {
    return KroSvgDocumentUtils
  }
}
KroObj.createSubclass(KroSvgImplFactory, KroHtmlImplFactory, 'KroSvgImplFactory')
