import { perf } from '#el'
import {
  awaitsRows,
  getTextValue,
  includeTogether,
  VisitContext,
  VisitResult,
  type ZovNode,
  ZovNodeStates,
} from '#page'
import {
  type ComponentCallback,
  type KroBaseComponentEvent,
  type KroContainer,
  type KroContext,
  KroJSONUtils,
  KroObj,
} from '#toolkit'
import type { NodeDrawing } from './drawn-tag.ts'
import { Fitting, type Size } from './fitting.ts'
import { isSame } from './is-same.ts'
import { readProbes, type StyleProbe } from './style-probes.ts'
import { createContext, findBackEndScripts, resizeSurface } from './surface.ts'
import { findToolkitTexts } from './toolkit-texts.ts'

/** A chart, a gauge or a map of the toolkit. */
export interface Component extends KroContainer {
  /** Without data, the component draws its current data again. */
  render(data?: object | null, width?: number, height?: number): void
  /** Takes effect with the next `render`. */
  setOptions(options: object): void
}

/** What the page and the model define for a visualisation. */
export interface Contents {
  /** How it looks and behaves. */
  options: object
  /** What it shows. */
  data: object
  /** The name of the drawing for screen readers. */
  name?: unknown
  /** Scripts that must be loaded before it can be drawn. */
  scripts?: string[]
  /** Handles the events of the component. */
  hear?(event: KroBaseComponentEvent): void
}

/** What differs between the kinds of visualisation. */
export interface Subject<Shown extends Component = Component> {
  /** The type name of the component. */
  component: string
  /** The width and height that apply where the layout does not define them. */
  standardSize: Size
  probes: readonly StyleProbe[]
  /** Whether the component handles keys. If not, it is not a tab stop. */
  hasKeys?: boolean
  /** Whether an incomplete drawing would show something wrong. If so, it waits for all missing values. */
  needsAll?(node: ZovNode): boolean
  /** Describes the drawing to screen readers, if a name is not enough. */
  describe?(root: HTMLElement, node: ZovNode, shown: Shown): void
  /** Adds listeners to the element, for input that the component does not handle itself. */
  listen?(root: HTMLElement, node: ZovNode): void
  /** Reads the node and everything below it. The component on screen knows what the user has done there. */
  read(node: ZovNode, shown?: Shown): Contents
}

/** The component's class comes from a script that is loaded after this one. */
interface ComponentClass {
  newInstance(context: KroContext, callback: ComponentCallback, callbackObj: null, options: object): Component
}

/** The property of a node that holds its component. Page scripts use the component, for example for drag and drop. */
export const COMPONENT_INSTANCE = '_jsComponentInstance'

/** How long the first drawing waits for values, in milliseconds. Some values may take much longer. */
const PATIENCE = 300

/**
 * One visualisation in its element. It is drawn as soon as it is visible, and again when the model or the available
 * size changes.
 */
export class Drawing implements NodeDrawing {
  readonly #element: HTMLElement
  readonly #node: ZovNode
  readonly #subject: Subject
  readonly #fitting: Fitting
  /** The options from the style sheets. They are read again when the look of a surrounding element changes. */
  #styles: object | undefined
  #component: Component | undefined
  #options: object | undefined
  #hear: Contents['hear']
  #drawnSize: Size | undefined
  #isOutdated = true
  #patience: ReturnType<typeof setTimeout> | undefined

  constructor(element: HTMLElement, node: ZovNode, subject: Subject) {
    this.#element = element
    this.#node = node
    this.#subject = subject
    this.#fitting = new Fitting(element, subject.standardSize, this)
  }

  /** Updates the drawing after a change of the node. Changes of the size are detected separately. */
  refresh(): void {
    this.#isOutdated = true
    if (!this.#fitting.size) this.measure()
    this.draw()
  }

  restyle(): void {
    const styles = this.#styles
    this.#styles = undefined
    this.measure()
    this.#isOutdated ||= !isSame(styles, this.#styles)
    this.draw()
  }

  measure(): void {
    this.#fitting.measure()
    if (this.#fitting.size) this.#styles ??= readProbes(this.#element, this.#subject.probes)
  }

  /** Draws what has changed since the last time. The first drawing waits, so that all values appear together. */
  draw(isLate = false): void {
    const { size } = this.#fitting
    if (!size) return
    const isResized = !isSame(size, this.#drawnSize)
    if (!isResized && !this.#isOutdated) return
    // Each value that arrives calls this method again.
    const needsAll = this.#isOutdated && this.#subject.needsAll?.(this.#node)
    if ((needsAll || (!this.#component && !isLate)) && lacksValues(this.#node)) {
      if (!needsAll) this.#waitAWhile()
      return
    }
    clearTimeout(this.#patience)
    const name = this.#node.getTag().getName()
    perf.start('krom.renderChart', name)
    try {
      const contents = this.#isOutdated ? this.#subject.read(this.#node, this.#component) : undefined
      if (contents && !this.#hasScripts(contents)) return
      this.#drawnSize = size
      const data = contents && this.#update(contents, size)
      this.#isOutdated = false
      if (isResized) resizeSurface(this.#component!.getContext(), size)
      this.#component!.render(data, size.width, size.height)
      this.#subject.describe?.(this.#element, this.#node, this.#component!)
    } finally {
      perf.stop('krom.renderChart', name)
    }
  }

  #waitAWhile(): void {
    this.#patience ??= setTimeout(() => {
      this.#patience = undefined
      this.draw(true)
    }, PATIENCE)
  }

  /** Returns whether all scripts are loaded. If not, draws again as soon as they are. */
  #hasScripts({ scripts = [] }: Contents): boolean {
    const loaded = includeTogether([...findBackEndScripts(), ...findToolkitTexts(), ...scripts])
    if (loaded.state() === 'resolved') return true
    loaded.done(() => this.draw(true))
    return false
  }

  /** Passes changed options to the component, and returns its data. */
  #update({ options, data, name, hear }: Contents, size: Size): object {
    if (!this.#subject.describe) this.#element.ariaLabel = getTextValue(name) || null
    this.#hear = hear
    const styled = KroJSONUtils.merge(this.#styles, options)
    if (!this.#component) this.#component = this.#createComponent(styled, size)
    else if (!isSame(styled, this.#options)) this.#component.setOptions(styled)
    this.#options = styled
    return data
  }

  #createComponent(options: object, size: Size): Component {
    const context = createContext(this.#element, size)
    const callback: ComponentCallback = event => this.#hear?.(event)
    const type = KroObj.owner[this.#subject.component] as ComponentClass
    const component = type.newInstance(context, callback, null, options)
    context.getStage().addChild(component)
    Object.assign(this.#node, { [COMPONENT_INSTANCE]: component })
    return component
  }

  /** Releases the drawing, which stays visible until its element is removed. */
  destroy(): void {
    clearTimeout(this.#patience)
    this.#fitting.end()
    this.#component?.destroy()
    this.#component?.getContext().destroy()
  }
}

/** Whether the node is still waiting for rows, or anything below it for the model. */
function lacksValues(node: ZovNode): boolean {
  if (awaitsRows(node)) return true
  return node.visitChildren(new VisitContext(), (_context, child) => {
    if (child.getState() === ZovNodeStates.UNRENDERED) return VisitResult.REJECT
    return child.isRendered() && !awaitsRows(child) ? VisitResult.ACCEPT : VisitResult.COMPLETE
  })
}
