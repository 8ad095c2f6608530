import { markerFigure } from './marker-figure.ts'
import {
  arcFigure,
  circleFigure,
  imageFigure,
  lineFigure,
  ovalFigure,
  pathFigure,
  polygonFigure,
  rectFigure,
} from './shape-figures.ts'
import { textAreaFigure, textFigure } from './text-figures.ts'

/**
 * The kinds of shapes as every back end remembers them: each function makes one of the base of a back end's shapes. The
 * name that SVG has for the kind goes to the `_Init` of that base, and each change of the geometry to its `_set`.
 */
export const KroFigures = {
  arc: arcFigure,
  circle: circleFigure,
  image: imageFigure,
  line: lineFigure,
  marker: markerFigure,
  oval: ovalFigure,
  path: pathFigure,
  polygon: polygonFigure,
  rect: rectFigure,
  text: textFigure,
  textArea: textAreaFigure,
}
