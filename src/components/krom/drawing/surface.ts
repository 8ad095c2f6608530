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

/** Old web views of Android cannot show SVG. */
export function isSvgAvailable(): boolean {
  return !KroAgent.getAgent().getName().includes('android 2')
}

const CANVAS_TOOLKIT = 'js/toolkit/KroCanvasToolkit.js'

/** The scripts of the back end that pages do not load by themselves. */
export function findBackEndScripts(): string[] {
  return isSvgAvailable() ? [] : [CANVAS_TOOLKIT]
}

/** True once the canvas back end can be used. */
export function loadCanvasToolkitJs(): boolean {
  return includeJs(CANVAS_TOOLKIT).state() === 'resolved'
}

/** Puts a drawing surface into an element. Its id begins with that of the element. */
export function createContext(element: HTMLElement, { width, height }: Size): KroContext {
  const id = element.id || 'chart'
  const isSvg = isSvgAvailable()
  const surface = isSvg
    ? KroSvgUtils.createSvgDocument(`${id}_svg`)
    : KroCanvasUtils.createCanvasDocument(width, height, `${id}_canvas`)
  // Its own size must not count when that of the element is looked for. A block begins where its place does, and not
  // where a line of text would.
  Object.assign(surface.style, { position: 'absolute', display: 'block' })
  element.append(surface)
  return surface instanceof SVGSVGElement ? new KroSvgContext(surface) : new KroCanvasContext(surface)
}

/** By itself, a canvas does not follow its element, and SVG also covers the padding. */
export function resizeSurface(context: KroContext, { width, height }: Size): void {
  const surface = context._root
  if (surface instanceof HTMLCanvasElement) Object.assign(surface, { width, height })
  else $(surface).css({ width, height })
}
