import type { ZovNode } from './zov-node.ts'

/** How a visit continues after a node. */
export const VisitResult = {
  ACCEPT: 0,
  /** Skip the node's children. */
  REJECT: 1,
  /** End the whole visit. */
  COMPLETE: 2,
} as const

export type VisitAnswer = (typeof VisitResult)[keyof typeof VisitResult]

export type VisitCallback = (context: VisitContext, node: ZovNode) => VisitAnswer

/** Determines which nodes a visit is for: all, or given ones. Given nodes are reached through their ancestors only. */
export class VisitContext {
  readonly #toVisit: Set<ZovNode> | undefined
  readonly #toWalk: Set<ZovNode> | undefined
  readonly #childrenToWalk = new Map<ZovNode | null, ZovNode[]>()

  constructor({ zovNodes }: { zovNodes?: readonly ZovNode[] } = {}) {
    if (!zovNodes) return
    this.#toVisit = new Set()
    this.#toWalk = new Set()
    this.add(zovNodes)
  }

  /** Adds more nodes to a visit of given nodes. They must be descendants of the node that is being visited. */
  add(zovNodes: readonly ZovNode[]): void {
    for (const visited of zovNodes) {
      this.#toVisit!.add(visited)
      for (let node: ZovNode | null = visited; node && !this.#toWalk!.has(node); node = node.getParent()) {
        this.#toWalk!.add(node)
        const siblings = this.#childrenToWalk.get(node.getParent())
        if (siblings) siblings.push(node)
        else this.#childrenToWalk.set(node.getParent(), [node])
      }
    }
  }

  isVisitAll(): boolean {
    return this.#toVisit === undefined
  }

  /** Returns the given nodes and their ancestors, or `undefined` when the visit is for all nodes. */
  getNodesToWalk(): ZovNode[] | undefined {
    return this.#toWalk && [...this.#toWalk]
  }

  getNodesToVisit(): ZovNode[] | undefined {
    return this.#toVisit && [...this.#toVisit]
  }

  /** Returns the children of a node that lead to given nodes, or `undefined` when the visit is for all nodes. */
  getChildrenToWalk(parent: ZovNode): ZovNode[] | undefined {
    return this.#toWalk && [...(this.#childrenToWalk.get(parent) ?? [])]
  }

  /** Whether the visit calls back for the node. */
  visits(node: ZovNode): boolean {
    return this.#toVisit?.has(node) ?? true
  }

  /** Whether the visit passes through the node. */
  walks(node: ZovNode): boolean {
    return this.#toWalk?.has(node) ?? true
  }
}
