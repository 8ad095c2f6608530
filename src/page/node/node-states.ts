/** The stages in the life of a node. */
export const ZovNodeStates = {
  /** Nothing is evaluated yet, or a value that determines the children is missing. */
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

/** What a type handler requests after attributes of its node have changed. */
export const ZovNodeChangeResult = {
  /** Keep the node and its children; `refresh` updates the element. */
  REFRESH: 0,
  /** Keep the nodes and re-render the element. */
  RERENDER: 1,
  /** Replace the node with a new one for the same tag, and re-render its element. */
  REPLACE: 2,
} as const

export type ZovNodeChange = (typeof ZovNodeChangeResult)[keyof typeof ZovNodeChangeResult]
