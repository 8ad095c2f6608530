import type { ZovNode } from '../node/zov-node.ts'

/** The texts that the converters of controls could not read. They stay on screen, and the model as it was. */
const texts = new WeakMap<ZovNode, string>()

export function noteUnread(control: ZovNode, text: string): void {
  texts.set(control, text)
}

/** Whether a control still shows such a text; the user is told again what is wrong with it. */
export function isUnread(control: ZovNode): boolean {
  const text = texts.get(control)
  if (text === undefined || text !== control.getAttribute('value')) return false
  return control.getConverter()?.getAsObject(text) === undefined
}
