import { onMouseRelease } from '../../browser/mouse-release.ts'
import { KroObj } from '../../core/obj.ts'
import { KroContainer } from '../../display/container.ts'
import { KroPolygon, KroRect } from '../../display/shapes.ts'
import { KroLinearGradientFill, KroSolidFill } from '../../draw/fills.ts'
import { KroSolidStroke } from '../../draw/strokes.ts'
import type { KroBaseEvent } from '../../events/input-events.ts'
import { type Look, wear } from './looks.ts'
import { onFingerPress } from './press.ts'
import type { KroScrollbar } from './scrollbar.ts'

/** The button, and the triangle on it. */
type ArrowLook = [button: Look, triangle: Look]

/** The button at one end of a scrollbar, which scrolls while it is held. */
export class KroScrollbarArrow extends KroContainer {
  static readonly WIDTH = 15

  static readonly ORIENT_RIGHT = 0
  static readonly ORIENT_UP = 1
  static readonly ORIENT_LEFT = 2
  static readonly ORIENT_DOWN = 3

  declare _sb: KroScrollbar
  declare _orientation: number
  declare _container: KroRect
  declare _arrow: KroPolygon
  /** Whether the mouse has left the arrow. */
  declare _disabled: boolean
  declare _looks: Record<'out' | 'over' | 'down', ArrowLook>

  constructor(sb?: KroScrollbar, orientation?: number) {
    super()
    if (new.target === KroScrollbarArrow) this.Init(sb, orientation)
  }

  override Init(sb: any, orientation?: any): void {
    super.Init(sb.getContext())
    this._sb = sb
    this._orientation = orientation
    this._disabled = false
    this._looks = {
      out: [buttonLook(['#ffffff', '#ffffff'], [0, 0]), triangleLook('#000000')],
      over: [buttonLook(['#0d8cf9', '#4ab5fc'], [1, 1]), triangleLook('#000000')],
      down: [buttonLook(['#4e555e', '#a7b7d4'], [1, 1]), triangleLook('#ffffff', '#4e555e')],
    }
    this._container = this._createButton()
    this._container.setPixelHinting(true)
    this._arrow = this._createArrow()
    this._arrow.setMouseEnabled(false)
    this._container.addChild(this._arrow)
    this.addChild(this._container)
    this._draw('out')
    onFingerPress(
      this,
      () => sb.processArrowDown(this),
      () => sb.processArrowUp(),
    )
    this._listenToMouse()
  }

  getOrientation(): number {
    return this._orientation
  }

  isDisabled(): boolean {
    return this._disabled
  }

  _createButton(): KroRect {
    const { WIDTH, ORIENT_RIGHT, ORIENT_DOWN } = KroScrollbarArrow
    const [x, y, w, h] = [this._sb.getX(), this._sb.getY(), this._sb.getWidth(), this._sb.getHeight()]
    if (this._sb.isHorizontal()) {
      return new KroRect(this._context, this._orientation === ORIENT_RIGHT ? x + w - WIDTH : x, y, WIDTH, h)
    }
    return new KroRect(this._context, x, this._orientation === ORIENT_DOWN ? y + h - WIDTH : y, w, WIDTH)
  }

  /** Returns a triangle that is four pixels long and six pixels wide. */
  _createArrow(): KroPolygon {
    const cx = this._container.getX() + this._container.getWidth() / 2
    const cy = this._container.getY() + this._container.getHeight() / 2
    const { ORIENT_RIGHT, ORIENT_DOWN, ORIENT_UP } = KroScrollbarArrow
    const isUpright = this._orientation === ORIENT_UP || this._orientation === ORIENT_DOWN
    const forth = this._orientation === ORIENT_RIGHT || this._orientation === ORIENT_DOWN ? 2 : -2
    const points = isUpright
      ? [cx - 3, cy - forth, cx, cy + forth, cx + 3, cy - forth]
      : [cx - forth, cy - 3, cx + forth, cy, cx - forth, cy + 3]
    return new KroPolygon(this._context, points)
  }

  _listenToMouse(): void {
    const listen = (type: string, act: () => void) => {
      this.addEventListener(type, (event: KroBaseEvent) => {
        act()
        event.preventDefault()
      })
    }
    listen('mouseover', () => {
      this._disabled = false
      this._draw('over')
    })
    listen('mouseout', () => {
      this._disabled = true
      this._draw('out')
    })
    listen('mousedown', () => {
      this._draw('down')
      this._sb.processArrowDown(this)
      onMouseRelease(() => {
        this._draw(this._disabled ? 'out' : 'over')
        this._sb.processArrowUp()
      })
    })
  }

  _draw(state: keyof typeof this._looks): void {
    const [button, triangle] = this._looks[state]
    this._container.setFill(button.fill)
    wear(this._arrow, triangle)
  }
}
KroObj.createSubclass(KroScrollbarArrow, KroContainer, 'KroScrollbarArrow')

function buttonLook(colors: [string, string], alphas: [number, number]): Look {
  return { fill: new KroLinearGradientFill(0, colors, alphas), stroke: new KroSolidStroke('black', 1, 0) }
}

/** Without a border the triangle has no outline. */
function triangleLook(color: string, border?: string): Look {
  return { fill: new KroSolidFill(color), stroke: new KroSolidStroke(border ?? color, 1, border ? 1 : 0) }
}
