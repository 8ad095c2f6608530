/** What measurements share in the page, as the global `speed`. */
export interface Timing {
  /** Returns a collection of the model by its name. Each change prepares its data, and returns the work to be timed. */
  collection<Row extends { id: string }>(
    name: string,
  ): { show(rows: Row[]): () => void; change(rows: Row[]): () => void }
  nextFrame(): Promise<unknown>
  /** Resolves with how long a change and the layout after it take. */
  timed(act: () => void): Promise<number>
  median(times: number[]): number
}

/** Runs in the page before all measurements. */
export function preparePage(): void {
  const { processDataChangeEvent } = (globalThis as any).tavo.qv.api
  /** Parses the event like one from the Java layer, since browsers store parsed records differently from others. */
  const receive = (event: unknown) => {
    const received = JSON.parse(JSON.stringify(event))
    return () => processDataChangeEvent(received)
  }
  const nextFrame = () => new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve)))
  const speed: Timing = {
    collection: id => ({
      show(rows) {
        const providers = Object.fromEntries(rows.map(row => [row.id, row]))
        const treeNodeBindings = { keys: Object.keys(providers), providers }
        const model = { '.type': 'TreeBindings', id, treeNodeBindings }
        return receive({ variableChanges: { [`${id}.collectionModel`]: model } })
      },
      change(rows) {
        const update = Object.fromEntries(rows.map(row => [row.id, row]))
        return receive({ providerChanges: { [id]: { providers: { update } } } })
      },
    }),
    nextFrame,
    async timed(act) {
      await nextFrame()
      const start = performance.now()
      act()
      document.body.getBoundingClientRect()
      const worked = performance.now() - start
      await nextFrame()
      return worked
    },
    median: times => times.sort((a, b) => a - b)[times.length >> 1]!,
  }
  Object.assign(globalThis, { speed })
}
