/** How far a node has come. */
export const ZovNodeStates = {
  /** Nothing is evaluated yet, or something that decides over the children is missing. */
  INITIAL: 0,
  /** Some values are not in the cache yet. */
  WAITING_ON_EL_EVALUATION: 1,
  ABLE_TO_RENDER: 2,
  PARTIALLY_RENDERED: 3,
  RENDERED: 4,
  /** The attribute `rendered` is false. */
  UNRENDERED: 5,
} as const

export type ZovNodeState = (typeof ZovNodeStates)[keyof typeof ZovNodeStates]

/** What a type handler asks for after a change of its node's attributes. */
export const ZovNodeChangeResult = {
  /** Keep the node and its children; `refresh` updates the element. */
  REFRESH: 0,
  /** Keep the nodes, make the element anew. */
  RERENDER: 1,
  /** Make the node anew from its tag, and its element with it. */
  REPLACE: 2,
} as const

export type ZovNodeChange = (typeof ZovNodeChangeResult)[keyof typeof ZovNodeChangeResult]
