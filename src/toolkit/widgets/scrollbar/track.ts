import { KroObj } from '../../core/obj.ts'
import { KroContainer } from '../../display/container.ts'
import { KroRect } from '../../display/shapes.ts'
import type { KroMouseEvent } from '../../events/input-events.ts'
import { gradientLook, wear } from './looks.ts'
import { onFingerPress } from './press.ts'
import type { KroScrollbar } from './scrollbar.ts'

/** The track that the thumb moves on. A click or tap beside the thumb moves it by its own length. */
export class KroScrollbarBackground extends KroContainer {
  static readonly BORDER_COLOR = 'rgb(206,211,226)'
  static readonly FILL_COLORS: [string, string] = ['#fafafb', '#e7e9ef']

  declare _container: KroRect

  constructor(sb?: KroScrollbar) {
    super()
    if (new.target === KroScrollbarBackground) this.Init(sb)
  }

  override Init(sb: any): void {
    super.Init(sb.getContext())
    this._container = new KroRect(this._context, sb.getX(), sb.getY(), sb.getWidth(), sb.getHeight())
    const { BORDER_COLOR, FILL_COLORS } = KroScrollbarBackground
    wear(this._container, gradientLook(BORDER_COLOR, FILL_COLORS, sb.isHorizontal() ? 90 : 180))
    this._container.setPixelHinting(true)
    this.addChild(this._container)
    onFingerPress(
      this,
      () => {},
      touch => touch && sb.processBackgroundClick(sb.getPointOf(touch)),
    )
    this.addEventListener('click', (event: KroMouseEvent) => {
      sb.processBackgroundClick(sb.getPointOf(event))
      event.preventDefault()
    })
  }
}
KroObj.createSubclass(KroScrollbarBackground, KroContainer, 'KroScrollbarBackground')
