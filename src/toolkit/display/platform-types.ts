import type { KroClipPath } from '../draw/clip-path.ts'
import type { KroBaseDrawEffect } from '../draw/effects.ts'
import type { KroFill } from '../draw/fills.ts'
import type { PathCommands } from '../draw/path.ts'
import type { KroStroke } from '../draw/strokes.ts'
import type { KroMatrix, KroPoint, KroRectangle } from '../draw/values.ts'
import type { KroContainer } from './container.ts'
import type { KroCSSStyle } from './css-style.ts'
import type { KroDisplayable } from './displayable.ts'

/**
 * The object of a back end behind one display object: it draws, measures and delivers input. The display
 * object makes it through the factory of its context, owns it for life and forwards every change to it at
 * once.
 *
 * Coordinates are pixels in the node's own space, y downwards. Angles are degrees and turn anticlockwise on
 * the screen. Back ends may add to an interface; they never leave an operation out.
 */
export interface PlatformObject {
  /** Links back to the owning display object. The first call after creation. */
  setObj(obj: KroDisplayable): void
  getId(): string | undefined
  setId(id: string | undefined): void

  /**
   * The box of the node with its descendants, after their matrices and before its own. A node that is hidden or not on
   * the page yet is measured too.
   */
  getDimensions(): KroRectangle
  stageToLocal(point: KroPoint): KroPoint
  localToStage(point: KroPoint): KroPoint

  /**
   * From now on native events of the type and phase reach the display object's `FireListener`. Called for
   * every listener, so a repeated call must not deliver an event twice.
   */
  addListener(type: string, capture: boolean): void
  /** Must be harmless when nothing is delivered. */
  removeListener(type: string, capture: boolean): void
  /** Makes input as a user would, for automation. Key events take their key code from `param`. */
  dispatchDisplayableEvent(type: string, param?: string): void

  setMatrix(matrix: KroMatrix | undefined): void
  /** Replaces all effects of the node; gets the whole list after every change of it. */
  applyDrawEffects(effects: KroBaseDrawEffect[] | undefined): void
  getClipPath(): KroClipPath | undefined
  setClipPath(clipPath: KroClipPath | undefined): void
  /** Crisp edges, snapped to pixels. */
  getPixelHinting(): boolean
  setPixelHinting(on: boolean): void
  getVisible(): boolean
  setVisible(visible: boolean): void
  /** From 0 to 1, for the node and its descendants as one group. Below 0.00001 it is 0. */
  getAlpha(): number
  setAlpha(alpha: number): void
  getCSSStyle(): KroCSSStyle | undefined
  setCSSStyle(style: KroCSSStyle | undefined): void
  getCursor(): string | undefined
  setCursor(cursor: string | undefined): void
  isMouseEnabled(): boolean
  setMouseEnabled(enabled: boolean): void

  /**
   * A static copy of what the node shows now, without ids and input; undefined when the back end has none.
   */
  createCopy(): KroContainer | undefined
}

/**
 * Mirrors the child list of a `KroContainer`, lowest first. During an addition the child's parent is set and
 * the list does not hold it yet; during a removal both still stand.
 */
export interface PlatformContainer extends PlatformObject {
  addChild(child: PlatformObject): void
  /** The index counts without the child; past the end means last. */
  addChildAt(child: PlatformObject, index: number): void
  removeChild(child: PlatformObject): void
  /** Called after the container has exchanged the two in its list. */
  swap(first: PlatformObject, second: PlatformObject): void
}

/** A shape draws its own figure beneath its children. */
export interface PlatformShape extends PlatformContainer {
  getFill(): KroFill | undefined
  /**
   * A paint may serve many shapes. It arrives unlocked the first time it is set anywhere, and locked after.
   */
  setFill(fill: KroFill | undefined): void
  getStroke(): KroStroke | undefined
  setStroke(stroke: KroStroke | undefined): void
  isHollow(): boolean
  /** Toggles the look of a hidden series: an outline alone, which still takes input inside. */
  setHollow(color?: string, strokeWidth?: number): void
}

export type ArcClosure = 'OPEN' | 'CHORD' | 'PIE'

export type ArcArgs = [
  cx?: number,
  cy?: number,
  rx?: number,
  ry?: number,
  angleStart?: number,
  angleExtent?: number,
  closure?: ArcClosure,
  id?: string,
]

export interface PlatformArc extends PlatformShape {
  getCx(): number
  setCx(cx: number): void
  getCy(): number
  setCy(cy: number): void
  getAngleStart(): number
  setAngleStart(degrees: number | undefined): void
  /** A full ring of 360 is held as 359.99, since the ends of one arc cannot meet. */
  getAngleExtent(): number
  setAngleExtent(degrees: number | undefined): void
  setArc(start: number | undefined, extent: number | undefined): void
  /** An open arc has no fill. */
  getClosure(): ArcClosure
  setClosure(closure: ArcClosure): void
  getRx(): number
  setRx(rx: number): void
  getRy(): number
  setRy(ry: number): void
}

export interface PlatformCircle extends PlatformShape {
  getCx(): number
  setCx(cx: number): void
  getCy(): number
  setCy(cy: number): void
  /** Undefined for an oval. */
  getRadius(): number | undefined
  setRadius(r: number): void
}

export interface PlatformOval extends PlatformCircle {
  getRx(): number
  setRx(rx: number): void
  getRy(): number
  setRy(ry: number): void
}

export interface PlatformImage extends PlatformShape {
  getX(): number
  setX(x: number): void
  getY(): number
  setY(y: number): void
  getPos(): KroPoint
  getWidth(): number
  setWidth(width: number): void
  getHeight(): number
  setHeight(height: number): void
  setSrc(src: string): void
}

export interface PlatformLine extends PlatformShape {
  getX1(): number
  setX1(x1: number): void
  getY1(): number
  setY1(y1: number): void
  getX2(): number
  setX2(x2: number): void
  getY2(): number
  setY2(y2: number): void
}

export interface PlatformPath extends PlatformShape {
  getCmds(): string | undefined
  /** An empty string leaves the drawn figure as it was. */
  setCmds(cmds: string | undefined): void
  getCommands(): PathCommands | undefined
  setCommands(commands: PathCommands | undefined): void
}

/** A closed polygon or an open polyline over a flat list of x and y. */
export interface PlatformPolygon extends PlatformShape {
  getPoints(): number[]
  setPoints(points: number[]): void
}

export interface PlatformRect extends PlatformShape {
  getX(): number
  setX(x: number): void
  getY(): number
  setY(y: number): void
  getWidth(): number
  setWidth(width: number): void
  getHeight(): number
  setHeight(height: number): void
  /** Corner radii. Without an `ry` the corners are round by `rx` both ways. */
  getRx(): number | undefined
  setRx(rx: number | undefined): void
  getRy(): number | undefined
  setRy(ry: number | undefined): void
}

export interface PlatformText extends PlatformShape {
  getTextString(): string
  setTextString(text: string | undefined): void
  getText(): string
  setText(text: string | undefined): void
  getX(): number
  setX(x: number): void
  getY(): number
  setY(y: number): void
  setFontSize(size: number): void
  /** Where the text stands to x: it starts there (as at first), is centred, or ends there. */
  alignStart(): void
  alignMiddle(): void
  alignEnd(): void
  /** Where the text stands to y; the baseline at first. */
  alignTop(): void
  alignCenter(): void
  alignBottom(): void
  alignBaseline(): void
  /** Turns the text about its rotate point. */
  setAngle(degrees: number): void
  setRotatePoint(cx: number, cy: number): void
  /** The size of a line in the font of this text. */
  measureText(text: string): KroRectangle
}

export interface PlatformTextArea extends PlatformText {
  /** Extra space between lines. */
  getLeading(): number
  setLeading(leading: number): void
  /** Either one plain string, or finished lines with the measured box of each. */
  setText(text: string | string[] | undefined, bounds?: KroRectangle[]): void
}

export interface PlatformMarker extends PlatformShape {
  getType(): number
  /** Lays the outline out in the box, once. The definition is the template of a human or custom marker. */
  setBounds(x: number, y: number, w: number, h: number, definition?: KroDisplayable): void
  /** By how much the definition was scaled to fit the box; 1 for the other types. */
  getDefaultScale(): number
  /** Shows the picture of the marker's present state. */
  UpdateMarkerImage(): void
  /** Draws a second marker around this one, beneath it. */
  setUnderlay(type: number, color: string, alpha: number): void
  getUnderlay(): PlatformMarker | undefined
}

export interface ImageSize {
  width: number
  height: number
}

export interface ImageLoader {
  /** Answers the size and calls back at once when the image is there already; else calls back later. */
  loadImage(src: string, onComplete: (size: ImageSize) => void): ImageSize | undefined
}

export interface LinkMaker {
  /** Makes a shape a link. Answers what now stands in its place; undefined when the shape has no parent. */
  addLink(shape: KroDisplayable, destination: string, frame?: string): KroDisplayable | undefined
}
