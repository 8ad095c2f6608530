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
 * The kinds of shapes, with the state that every back end keeps of them. Each function extends the base class of a back
 * end's shapes, whose `_Init` gets the SVG element name of the kind, and whose `_set` gets each change of the geometry.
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
