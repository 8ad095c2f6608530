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
  /** Without data it is drawn anew from what it has. */
  render(data?: object | null, width?: number, height?: number): void
  /** Takes effect with the next `render`. */
  setOptions(options: object): void
}

/** What the page and the model say of a visualisation. */
export interface Contents {
  /** How it looks and behaves. */
  options: object
  /** What it shows. */
  data: object
  /** What a screen reader calls the picture. */
  name?: unknown
  /** What has to be loaded before it can be drawn. */
  scripts?: string[]
  /** Reacts to what the user does in it. */
  hear?(event: KroBaseComponentEvent): void
}

/** What tells the visualisations apart. */
export interface Subject<Shown extends Component = Component> {
  /** The type name of the component. */
  component: string
  /** For the sides that its place leaves free. */
  standardSize: Size
  probes: readonly StyleProbe[]
  /** Whether keys do something in it. Others are no stop on the way from field to field. */
  hasKeys?: boolean
  /** Whether a part of the data would say something wrong: then the drawing waits for what is on its way. */
  needsAll?(node: ZovNode): boolean
  /** Tells screen readers of a drawing for which a name is not enough. */
  describe?(root: HTMLElement, node: ZovNode, shown: Shown): void
  /** Follows what the user does to the element, beside what the component hears itself. */
  listen?(root: HTMLElement, node: ZovNode): void
  /** Reads the node and all below it. The component that is on screen knows what the user has done there. */
  read(node: ZovNode, shown?: Shown): Contents
}

/** The script that declares the component comes after this one. */
interface ComponentClass {
  newInstance(context: KroContext, callback: ComponentCallback, callbackObj: null, options: object): Component
}

/** How long the first drawing waits for values, in milliseconds. Some may take long. */
const PATIENCE = 300

/**
 * One visualisation in its element. It is drawn as soon as it can be seen, and again when the model or the size of its
 * place changes.
 */
export class Drawing implements NodeDrawing {
  readonly #element: HTMLElement
  readonly #node: ZovNode
  readonly #subject: Subject
  readonly #fitting: Fitting
  /** What the style sheets say. They are asked again when an element around looks different. */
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

  /** Brings the drawing in step with the node. Its place tells by itself when it has another size. */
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

  /** Draws what has changed since the last time. All that is there at first comes in together. */
  draw(isLate = false): void {
    const { size } = this.#fitting
    if (!size) return
    const isResized = !isSame(size, this.#drawnSize)
    if (!isResized && !this.#isOutdated) return
    // Each value that arrives has it drawn again.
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

  /** When scripts are still to come, it is drawn after them. */
  #hasScripts({ scripts = [] }: Contents): boolean {
    const loaded = includeTogether([...findBackEndScripts(), ...findToolkitTexts(), ...scripts])
    if (loaded.state() === 'resolved') return true
    loaded.done(() => this.draw(true))
    return false
  }

  /** Tells the component of options that have changed. */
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
    return component
  }

  /** The drawing stays whole until its element goes. */
  destroy(): void {
    clearTimeout(this.#patience)
    this.#fitting.end()
    this.#component?.destroy()
    this.#component?.getContext().destroy()
  }
}

/** Whether the node still waits for rows, or something below it for the model. */
function lacksValues(node: ZovNode): boolean {
  if (awaitsRows(node)) return true
  return node.visitChildren(new VisitContext(), (_context, child) => {
    if (child.getState() === ZovNodeStates.UNRENDERED) return VisitResult.REJECT
    return child.isRendered() && !awaitsRows(child) ? VisitResult.ACCEPT : VisitResult.COMPLETE
  })
}
