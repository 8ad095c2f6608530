import type { ZovNode } from './zov-node.ts'

/** The children of one row, or those outside any row. */
export interface Stamp {
  /** Represents the row key in ids. */
  idPart: string
  facets: Map<string, ZovNode[]>
  others: ZovNode[]
}

export function forEachChild({ facets, others }: Stamp, callback: (child: ZovNode) => void): void {
  for (const siblings of facets.values()) siblings.forEach(callback)
  others.forEach(callback)
}

/** Most children are in no facet, so their stamps share this empty map. */
const NO_FACETS: Map<string, ZovNode[]> = new Map()

/** The children of one node, by row key and facet. Keys are compared as text: `1` and `'1'` are the same key. */
export class ChildNodes {
  #outsideRows: Stamp | undefined
  #rows: Map<string, Stamp> | undefined
  #idParts: Set<string> | undefined

  /** Returns the list itself, not a copy; an empty one when there are no such children. */
  list(facetName: string | null, stampKey: unknown): ZovNode[] {
    const stamp = this.#find(stampKey)
    return (facetName === null ? stamp?.others : stamp?.facets.get(facetName)) ?? []
  }

  has(child: ZovNode): boolean {
    const stamp = this.#find(child.getStampKey())
    return [stamp?.others, ...(stamp?.facets.values() ?? [])].some(siblings => siblings?.includes(child))
  }

  /** Calls back for each child, in all rows and facets. */
  forEach(callback: (child: ZovNode) => void): void {
    if (this.#outsideRows) forEachChild(this.#outsideRows, callback)
    for (const row of this.#rows?.values() ?? []) forEachChild(row, callback)
  }

  facets(stampKey: unknown): Map<string, ZovNode[]> {
    return this.#find(stampKey)?.facets ?? NO_FACETS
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

  /** Replaces the child that has this node's id with others, or removes it. Returns the child, if there is one. */
  replace(node: ZovNode, ...replacements: ZovNode[]): ZovNode | undefined {
    const { facets, others } = this.#stampOf(node.getStampKey())
    for (const siblings of [others, ...facets.values()]) {
      const index = siblings.findIndex(sibling => sibling.getId() === node.getId())
      if (index >= 0) return siblings.splice(index, 1, ...replacements)[0]
    }
    return undefined
  }

  /** Removes a row so that it can be put back under another key. Its id part stays reserved until `releaseIds`. */
  takeRow(key: string): Stamp | undefined {
    const row = this.#rows?.get(key)
    this.#rows?.delete(key)
    return row
  }

  putRow(key: unknown, row: Stamp): void {
    this.#rows!.set(String(key), row)
  }

  releaseIds({ idPart }: Stamp): void {
    this.#idParts!.delete(idPart)
  }

  clear(): void {
    this.#outsideRows = undefined
    this.#rows = undefined
    this.#idParts = undefined
  }

  /** Returns the text that represents a row's key in the ids of its nodes. */
  idPartOf(stampKey: unknown): string {
    return this.#stampOf(stampKey).idPart
  }

  #find(stampKey: unknown): Stamp | undefined {
    return stampKey === null ? this.#outsideRows : this.#rows?.get(String(stampKey))
  }

  #stampOf(stampKey: unknown): Stamp {
    const known = this.#find(stampKey)
    if (known) return known
    const stamp = { idPart: '', facets: NO_FACETS, others: [] }
    if (stampKey === null) this.#outsideRows = stamp
    else {
      const key = String(stampKey)
      stamp.idPart = this.#createIdPart(key)
      this.#rows ??= new Map()
      this.#rows.set(key, stamp)
    }
    return stamp
  }

  /**
   * Replaces characters that ids cannot contain. If two keys become equal, the codes of these characters are appended.
   */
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
