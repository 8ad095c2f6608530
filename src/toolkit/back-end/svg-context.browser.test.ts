import { afterEach, beforeEach, expect, test } from 'vitest'
import { KroAgent, KroAgentImpl, KroSafariAgent, KroSafariMobileAgent } from '../browser/agent.ts'
import { KroSvgUtils } from '../browser/svg-utils.ts'
import { standInFor } from '../core/test-stand-in.ts'
import { KroContainer } from '../display/container.ts'
import { KroRect } from '../display/shapes.ts'
import { testContext } from '../display/test-back-end.ts'
import { KroClipPath } from '../draw/clip-path.ts'
import { KroMatrix } from '../draw/values.ts'
import { KroSvgContext } from './svg-context.ts'

let context: KroSvgContext
let root: SVGSVGElement

/** Gives each object of the test back end an element. */
beforeEach(() => {
  const element = (name: string, id?: string) => {
    const made = document.createElementNS(KroSvgUtils.SVG_NS, name)
    if (id) made.id = id
    return made
  }
  const factory = testContext().context.getImplFactory()
  const { newStage, newRect } = factory
  Object.assign(factory, {
    newDefs: () => element('defs'),
    newStage: (...args: Parameters<typeof newStage>) => {
      const stage = element('g', args[1])
      return Object.assign(newStage(...args), { getElem: () => stage })
    },
    newRect: (...args: Parameters<typeof newRect>) => {
      const rect = element('rect', args[4])
      rect.setAttribute('filter', 'url(#glow)')
      return Object.assign(newRect(...args), { getElem: () => rect })
    },
  })
  function Factory() {
    return factory
  }
  standInFor('KroSvgImplFactory', Factory)
  root = KroSvgUtils.createSvgDocument('chart')
  context = new KroSvgContext(root, 'first')
})

afterEach(() => {
  KroAgent._agent = undefined
})

test('the root contains the definitions, then the stage', () => {
  expect(root.outerHTML).toBe(
    '<svg id="chart" width="100%" height="100%"><defs></defs><g id="first_stage"></g></svg>',
  )
  const gradient = document.createElementNS('http://www.w3.org/2000/svg', 'linearGradient')
  context.appendDefs(gradient)
  expect(context.getDefs().children).toHaveLength(1)
  context.removeDefs(gradient)
  expect(context.getDefs().children).toHaveLength(0)
})

test('clip paths are compared by identity, not by id', () => {
  const [clipPath, twin] = [new KroClipPath('clip'), new KroClipPath('clip')]
  context.storeClipPath('clip', clipPath)
  expect([context.hasClipPath('clip', clipPath), context.hasClipPath('clip', twin)]).toEqual([true, false])
  context.storeClipPath('clip')
  expect(context.hasClipPath('clip', clipPath)).toBe(false)
})

test.each([
  [KroSafariAgent, 'end'],
  [KroSafariMobileAgent, 'start'],
  [KroAgentImpl, 'start'],
])('the text anchor on right-to-left pages (%#)', (Agent, expected) => {
  KroAgent._agent = new Agent()
  context.fixBrowserTextRTL()
  expect(root.getAttribute('text-anchor')).toBe(expected)
})

test('the drag feedback is a picture of the dragged objects', () => {
  const parent = new KroContainer(context)
  parent.setMatrix(new KroMatrix(context, 2, 0, 0, 2, 5, 0))
  context.getStage().addChild(parent)
  const rect = new KroRect(context, 10, 20, 30, 40, 'bar')
  parent.addChild(rect)

  const { width, height, svg } = KroSvgUtils.getDragFeedback(rect)!
  expect([width, height]).toEqual([34, 44])
  expect(svg.innerHTML.replace(/ style=".*?"/, '')).toBe(
    '<g transform="translate(-8,-18)"><g transform="matrix(2,0,0,2,5,0)"><rect id="bar"></rect></g></g>',
  )
  expect(KroSvgUtils.getDragFeedback([])).toBeUndefined()
  expect(KroSvgUtils.getDragFeedback([rect, rect], context.getStage())!.width).toBe(64)
})
