import $ from 'jquery'
import { includeJs } from '#page'
import {
  KroAgent,
  KroCanvasContext,
  KroCanvasUtils,
  type KroContext,
  KroSvgContext,
  KroSvgUtils,
} from '#toolkit'
import type { Size } from './fitting.ts'

/** Whether SVG can be shown. Old web views of Android cannot. */
export function isSvgAvailable(): boolean {
  return !KroAgent.getAgent().getName().includes('android 2')
}

const CANVAS_TOOLKIT = 'js/toolkit/KroCanvasToolkit.js'

/** Returns the scripts of the back end that pages do not load themselves. */
export function findBackEndScripts(): string[] {
  return isSvgAvailable() ? [] : [CANVAS_TOOLKIT]
}

/** Loads the canvas back end. Returns whether it can be used. */
export function loadCanvasToolkitJs(): boolean {
  return includeJs(CANVAS_TOOLKIT).state() === 'resolved'
}

/** Adds a drawing surface to an element. Its id starts with that of the element. */
export function createContext(element: HTMLElement, { width, height }: Size): KroContext {
  const id = element.id || 'chart'
  const isSvg = isSvgAvailable()
  const surface = isSvg
    ? KroSvgUtils.createSvgDocument(`${id}_svg`)
    : KroCanvasUtils.createCanvasDocument(width, height, `${id}_canvas`)
  // The surface must not affect the measured size of the element. As a block, it starts at the element's edge, not
  // where a line of text would.
  Object.assign(surface.style, { position: 'absolute', display: 'block' })
  element.append(surface)
  return surface instanceof SVGSVGElement ? new KroSvgContext(surface) : new KroCanvasContext(surface)
}

/** Resizes the surface. A canvas does not follow its element by itself, and SVG would also cover the padding. */
export function resizeSurface(context: KroContext, { width, height }: Size): void {
  const surface = context._root
  if (surface instanceof HTMLCanvasElement) Object.assign(surface, { width, height })
  else $(surface).css({ width, height })
}
