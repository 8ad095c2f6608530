import type { ZovNode } from './zov-node.ts'

/** How a visit goes on after a node. */
export const VisitResult = {
  ACCEPT: 0,
  /** Leave out the node's children. */
  REJECT: 1,
  /** Stop the whole visit. */
  COMPLETE: 2,
} as const

export type VisitAnswer = (typeof VisitResult)[keyof typeof VisitResult]

export type VisitCallback = (context: VisitContext, node: ZovNode) => VisitAnswer

/** Which nodes a visit is for: all, or the given ones, which it reaches through their ancestors alone. */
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

  /** Has a visit of given nodes reach more of them, below the node where it is. */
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

  /** The nodes on the way of the visit; absent when it reaches all. */
  getNodesToWalk(): ZovNode[] | undefined {
    return this.#toWalk && [...this.#toWalk]
  }

  getNodesToVisit(): ZovNode[] | undefined {
    return this.#toVisit && [...this.#toVisit]
  }

  /** The children of a node that lie on the way; absent when the visit reaches all. */
  getChildrenToWalk(parent: ZovNode): ZovNode[] | undefined {
    return this.#toWalk && [...(this.#childrenToWalk.get(parent) ?? [])]
  }

  /** Whether the visit calls back for the node. */
  visits(node: ZovNode): boolean {
    return this.#toVisit?.has(node) ?? true
  }

  /** Whether the node lies on the way of the visit. */
  walks(node: ZovNode): boolean {
    return this.#toWalk?.has(node) ?? true
  }
}
