import { KroHtmlTimer } from '../back-end/html-factory.ts'
import { KroDocumentUtils } from '../browser/document-utils.ts'
import { KroPathUtils, KroPolygonUtils } from '../draw/path.ts'
import { type KroPoint, KroRectangle } from '../draw/values.ts'
import { KroContext } from './context.ts'
import type { KroDisplayable } from './displayable.ts'
import type { KroImplFactory } from './factory.ts'

/**
 * Creates a context for tests that need no page. Its back end stores what is set, records the calls that change
 * something, and measures. Every character is 10 wide and 12 high.
 */
export function testContext(id = 'test'): { context: KroContext; calls: string[] } {
  const calls: string[] = []
  const drawing = Object.fromEntries(
    Object.entries(KINDS).map(([operation, [parameters, measure]]) => [
      operation,
      (...values: unknown[]) => {
        const state = Object.fromEntries(parameters.split(' ').map((name, i) => [name, values[i]]))
        return platformObject(state, measure, calls)
      },
    ]),
  )
  const factory = {
    ...drawing,
    newTimer: () => new KroHtmlTimer(),
    newTooltipManager: () => ({ hideTooltip() {} }),
    getDocumentUtils: () => documentUtils,
  }
  return { context: new KroContext(factory as unknown as KroImplFactory, undefined, id), calls }
}

const documentUtils = { ...KroDocumentUtils, isFilterSupported: () => true }

type State = Record<string, any>
type Measure = (state: State) => KroRectangle | undefined

const nothing: Measure = () => undefined
const box: Measure = ({ X, Y, Width, Height }) => new KroRectangle(X, Y, Width, Height)
const path: Measure = ({ Cmds }) => KroPathUtils.getDimensions(KroPathUtils.createPathArray(Cmds))
const points: Measure = ({ Points }) => KroPolygonUtils.getDimensions(Points)
const text: Measure = ({ X, Y, Text }) => {
  const lines: string[] = [Text ?? ''].flat()
  return new KroRectangle(X, Y, 10 * Math.max(...lines.map(line => line.length)), 12 * lines.length)
}

/** The parameters of each factory method, and how the size of the object follows from them. */
const KINDS: Record<string, [parameters: string, measure: Measure]> = {
  newStage: ['Root Id', nothing],
  newContainer: ['Id', nothing],
  newArc: ['Cx Cy Rx Ry AngleStart AngleExtent Closure Id', nothing],
  newCircle: ['Cx Cy Radius Id', nothing],
  newOval: ['Cx Cy Rx Ry Id', nothing],
  newImage: ['Src X Y Width Height Id', box],
  newLine: ['X1 Y1 X2 Y2 Id', nothing],
  newPath: ['Cmds Id', path],
  newPolygon: ['Points Id', points],
  newPolyline: ['Points Id', points],
  newRect: ['X Y Width Height Id', box],
  newText: ['Text X Y Id', text],
  newTextArea: ['X Y Id', text],
  newTextFormatted: ['X Y Id', text],
  newMarker: ['Type Id ElementType', ({ Bounds }) => Bounds && KroRectangle.create(Bounds)],
}

const PROPERTIES = `Visible Alpha PixelHinting ClipPath CSSStyle Cursor MouseEnabled Matrix Fill Stroke Hollow
  Rx Ry FontSize Angle RotatePoint Leading Bounds Underlay DefaultScale Text`.split(/\s+/)

const ACTIONS =
  `addChild addChildAt removeChild swap addListener removeListener applyDrawEffects alignStart alignMiddle
  alignEnd alignTop alignCenter alignBottom alignBaseline _setHalo UpdateMarkerImage dispatchDisplayableEvent`.split(
    /\s+/,
  )

function platformObject(state: State, measure: Measure, calls: string[]): Record<string, unknown> {
  let owner: KroDisplayable
  const operations: Record<string, (...args: any[]) => unknown> = {}
  for (const name of [...Object.keys(state), ...PROPERTIES]) {
    operations[`get${name}`] = operations[`is${name}`] = () => state[name]
    operations[`set${name}`] = (...args) => {
      state[name] = args.length > 1 && name !== 'Text' ? args : args[0]
      calls.push(`${state.Id}.set${name}(${args.map(describe)})`)
    }
  }
  for (const name of ACTIONS) {
    operations[name] = (...args) => calls.push(`${state.Id}.${name}(${args.map(describe)})`)
  }
  return Object.assign(operations, {
    setObj(obj: KroDisplayable) {
      owner = obj
    },
    getDimensions() {
      const boxes = owner._getChildren()?.map(child => child.getDimensions(owner)!) ?? []
      return boxes.reduce((union, child) => union.getUnion(child), measure(state) ?? new KroRectangle())
    },
    localToStage: (point: KroPoint) =>
      owner.getPathToStage().reduce((p, obj) => obj.getMatrix().transformPoint(p), point),
    stageToLocal: (point: KroPoint) =>
      owner.getPathToStage().reduceRight((p, obj) => {
        const inverse = obj.getMatrix().clone()
        inverse.invert()
        return inverse.transformPoint(p)
      }, point),
    getTextString: () => state.Text,
    measureText: (line: string) => text({ X: 0, Y: 0, Text: line }),
    setTextString: operations.setText,
    createCopy: nothing,
  })
}

function describe(value: any): string {
  if (Array.isArray(value)) return `[${value.map(describe)}]`
  return String(value?.getId?.() ?? value?.getTypeName?.() ?? value)
}
