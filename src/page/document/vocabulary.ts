/** The namespace of the core tags. Page documents bind it to the prefix "zov". */
export const CORE_NAMESPACE = 'urn:quorix:tavoqv:zov'

/** Tags that have no nodes. Their parents or the event processing read them. */
export const nonUITags: Record<string, true> = {
  'zov:facet': true,
  'zov:setPropertyListener': true,
  'zov:actionListener': true,
  'zov:loadBundle': true,
  'zov:convertNumber': true,
  'zov:convertDateTime': true,
  'zov:validationBehavior': true,
  'zov:showPopupBehavior': true,
  'zov:closePopupBehavior': true,
}

export function isUITag(prefixedName: string): boolean {
  return !prefixedName.includes('Listener') && !Object.hasOwn(nonUITags, prefixedName)
}

const NEVER_EVALUATED = new Set(['from', 'to', 'action', 'binding'])

/**
 * Whether an attribute follows the model. Method expressions and the two sides of a property setting do not: the event
 * processing reads them as text.
 */
export function isEvaluated(name: string, text: string): boolean {
  return text.includes('#{') && !NEVER_EVALUATED.has(name) && !name.includes('Listener')
}
