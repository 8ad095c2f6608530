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
 * The back-end counterpart of a display object: it draws, measures and delivers input. The display object creates it
 * through the factory of its context, owns it, and forwards every change to it immediately.
 *
 * Coordinates are pixels in the object's own space, with y pointing down. Angles are in degrees, anticlockwise on the
 * screen. Back ends may add operations to an interface, but must implement all of its own.
 */
export interface PlatformObject {
  /** Sets the owning display object. This is the first call after creation. */
  setObj(obj: KroDisplayable): void
  getId(): string | undefined
  setId(id: string | undefined): void

  /**
   * Returns the box of the object with its descendants. Their transforms are applied, but not that of the object
   * itself. Also works for objects that are hidden or not on the page yet.
   */
  getDimensions(): KroRectangle
  stageToLocal(point: KroPoint): KroPoint
  localToStage(point: KroPoint): KroPoint

  /**
   * Starts delivering native events of the type and phase to the display object's `FireListener`. Called for every
   * listener, so a repeated call must not deliver events twice.
   */
  addListener(type: string, capture: boolean): void
  /** Must also work when no events are delivered. */
  removeListener(type: string, capture: boolean): void
  /** Simulates user input, for automation. `param` is the key code of key events. */
  dispatchDisplayableEvent(type: string, param?: string): void

  setMatrix(matrix: KroMatrix | undefined): void
  /** Replaces all effects of the object. Called with the whole list after every change. */
  applyDrawEffects(effects: KroBaseDrawEffect[] | undefined): void
  getClipPath(): KroClipPath | undefined
  setClipPath(clipPath: KroClipPath | undefined): void
  /** Whether edges are crisp and snapped to pixels. */
  getPixelHinting(): boolean
  setPixelHinting(on: boolean): void
  getVisible(): boolean
  setVisible(visible: boolean): void
  /** The opacity from 0 to 1 of the object and its descendants as a group. Values below 0.00001 count as 0. */
  getAlpha(): number
  setAlpha(alpha: number): void
  getCSSStyle(): KroCSSStyle | undefined
  setCSSStyle(style: KroCSSStyle | undefined): void
  getCursor(): string | undefined
  setCursor(cursor: string | undefined): void
  isMouseEnabled(): boolean
  setMouseEnabled(enabled: boolean): void

  /**
   * Returns a static copy of what is shown, without ids and input, or undefined if the back end does not support it.
   */
  createCopy(): KroContainer | undefined
}

/**
 * Mirrors the children of a `KroContainer`, bottommost first. When a child is added, its parent is already set, but the
 * container's list does not contain the child yet. When it is removed, neither has changed yet.
 */
export interface PlatformContainer extends PlatformObject {
  addChild(child: PlatformObject): void
  /** The index does not count the child itself. An index past the end adds the child last. */
  addChildAt(child: PlatformObject, index: number): void
  removeChild(child: PlatformObject): void
  /** Called after the container has swapped the two in its list. */
  swap(first: PlatformObject, second: PlatformObject): void
}

/** A shape draws its own figure beneath its children. */
export interface PlatformShape extends PlatformContainer {
  getFill(): KroFill | undefined
  /** A paint can be shared by several shapes. It is unlocked when the first shape gets it, and locked afterwards. */
  setFill(fill: KroFill | undefined): void
  getStroke(): KroStroke | undefined
  setStroke(stroke: KroStroke | undefined): void
  isHollow(): boolean
  /** Toggles the look of a hidden series: only an outline, whose inside still takes input. */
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
  /** A full circle is stored as 359.99 degrees, since an arc cannot end where it starts. */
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
  /** An empty string does not change the drawn figure. */
  setCmds(cmds: string | undefined): void
  getCommands(): PathCommands | undefined
  setCommands(commands: PathCommands | undefined): void
}

/** A closed polygon or an open polyline. The points are a flat list of x and y. */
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
  /** The corner radii. Without `ry`, `rx` applies in both directions. */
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
  /** The horizontal alignment: the text starts at x (the default), is centred at x, or ends there. */
  alignStart(): void
  alignMiddle(): void
  alignEnd(): void
  /** The vertical alignment to y. The default is the baseline. */
  alignTop(): void
  alignCenter(): void
  alignBottom(): void
  alignBaseline(): void
  /** Rotates the text about its rotate point. */
  setAngle(degrees: number): void
  setRotatePoint(cx: number, cy: number): void
  /** Returns the size of a line in the font of this text. */
  measureText(text: string): KroRectangle
  /** Draws a line around the letters, beneath them. */
  _setHalo(color: string, width: number): void
}

export interface PlatformTextArea extends PlatformText {
  /** Extra space between lines. */
  getLeading(): number
  setLeading(leading: number): void
  /** Takes either one plain string, or wrapped lines with their boxes. */
  setText(text: string | string[] | undefined, bounds?: KroRectangle[]): void
}

export interface PlatformMarker extends PlatformShape {
  getType(): number
  /** Lays out the outline in the box, only once. `definition` is the template of a human or custom marker. */
  setBounds(x: number, y: number, w: number, h: number, definition?: KroDisplayable): void
  /** The factor by which the definition was scaled to fit the box; 1 for the other types. */
  getDefaultScale(): number
  /** Shows the image for the marker's current state. */
  UpdateMarkerImage(): void
  /** Draws a larger marker beneath this one. */
  setUnderlay(type: number, color: string, alpha: number): void
  getUnderlay(): PlatformMarker | undefined
}

export interface ImageSize {
  width: number
  height: number
}

export interface ImageLoader {
  /**
   * Calls back with the size of the image. If it is already loaded, calls back immediately and also returns the size.
   */
  loadImage(src: string, onComplete: (size: ImageSize) => void): ImageSize | undefined
}

export interface LinkMaker {
  /** Turns a shape into a link. Returns the object that replaces it, or undefined when the shape has no parent. */
  addLink(shape: KroDisplayable, destination: string, frame?: string): KroDisplayable | undefined
}
