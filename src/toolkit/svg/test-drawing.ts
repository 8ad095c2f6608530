import { KroAgent, KroSvgContext, KroSvgUtils } from '#toolkit'
import './index.ts'
import '../../styles/krom.css'

/** Creates a drawing at the top left corner of the page, for tests. */
export function testDrawing(id = 'test') {
  const host = document.createElement('div')
  host.style.cssText = 'position: absolute; left: 0; top: 0; width: 300px; height: 200px'
  const root = KroSvgUtils.createSvgDocument()
  host.append(root)
  document.body.append(host)
  const context = new KroSvgContext(root, id)
  const stage = context.getStage()
  return {
    context,
    stage,
    host,
    root,
    defs: context.getDefs(),
    /** Returns the content of the stage as markup, without the attributes that do not matter to the test. */
    markup: (...hidden: string[]) => {
      const copy = root.querySelector(`#${id}_stage`)!.cloneNode(true) as Element
      for (const elem of copy.querySelectorAll('*')) for (const name of hidden) elem.removeAttribute(name)
      return copy.innerHTML
    },
  }
}

/** Removes all drawings of a test. */
export function clearPage(): void {
  document.body.replaceChildren()
  KroAgent._agent = undefined
}
