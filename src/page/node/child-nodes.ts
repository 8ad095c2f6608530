import type { ZovNode } from './zov-node.ts'

/** The children that carry one row's key. Outside rows there is one such set, under null. */
interface Stamp {
  /** What stands for the key in ids. */
  idPart: string
  facets: Map<string, ZovNode[]>
  others: ZovNode[]
}

/** Most nodes have no children, and most children are in no facet: these share what is empty. */
const NO_STAMPS: Map<string | null, Stamp> = new Map()
const NO_FACETS: Map<string, ZovNode[]> = new Map()

/** The children of one node, by row key and facet. Keys count as text: a number and its text are one key. */
export class ChildNodes implements Iterable<ZovNode> {
  #stamps = NO_STAMPS
  #idParts: Set<string> | undefined

  /** The node's own list, or an empty one. */
  list(facetName: string | null, stampKey: unknown): ZovNode[] {
    const stamp = this.#stamps.get(textOf(stampKey))
    return (facetName === null ? stamp?.others : stamp?.facets.get(facetName)) ?? []
  }

  *[Symbol.iterator](): Iterator<ZovNode> {
    for (const { facets, others } of this.#stamps.values()) {
      for (const siblings of facets.values()) yield* siblings
      yield* others
    }
  }

  facets(stampKey: unknown): Map<string, ZovNode[]> {
    return this.#stamps.get(textOf(stampKey))?.facets ?? NO_FACETS
  }

  add(child: ZovNode, facetName: string | null): void {
    const stamp = this.#stampOf(child.getStampKey())
    if (facetName === null) {
      stamp.others.push(child)
      return
    }
    if (stamp.facets === NO_FACETS) stamp.facets = new Map()
    const siblings = stamp.facets.get(facetName)
    if (siblings) siblings.push(child)
    else stamp.facets.set(facetName, [child])
  }

  /** Takes out the child with this node's id, and puts others in its place. Answers the child, if there is one. */
  replace(node: ZovNode, ...replacements: ZovNode[]): ZovNode | undefined {
    const { facets, others } = this.#stampOf(node.getStampKey())
    for (const siblings of [others, ...facets.values()]) {
      const index = siblings.findIndex(sibling => sibling.getId() === node.getId())
      if (index >= 0) return siblings.splice(index, 1, ...replacements)[0]
    }
    return undefined
  }

  clear(): void {
    this.#stamps = NO_STAMPS
    this.#idParts = undefined
  }

  /** What stands for a row's key in the ids of its nodes. */
  idPartOf(stampKey: unknown): string {
    return this.#stampOf(stampKey).idPart
  }

  #stampOf(stampKey: unknown): Stamp {
    const key = textOf(stampKey)
    let stamp = this.#stamps.get(key)
    if (!stamp) {
      stamp = { idPart: this.#createIdPart(String(key)), facets: NO_FACETS, others: [] }
      if (this.#stamps === NO_STAMPS) this.#stamps = new Map()
      this.#stamps.set(key, stamp)
    }
    return stamp
  }

  /** Replaces what ids cannot hold. Two keys that would look alike are told apart by what was replaced. */
  #createIdPart(key: string): string {
    const replaced = /[^\w.-]/g
    let idPart = key.replace(replaced, '._.')
    this.#idParts ??= new Set()
    while (this.#idParts.has(idPart)) {
      idPart += `.${Array.from(key.match(replaced) ?? [], unit => unit.charCodeAt(0).toString(16)).join('.')}`
    }
    this.#idParts.add(idPart)
    return idPart
  }
}

/** A row may well have the key "null": its children are not those outside rows. */
function textOf(stampKey: unknown): string | null {
  return stampKey === null ? null : String(stampKey)
}
