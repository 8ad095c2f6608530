import $ from 'jquery'
import { bench, describe } from 'vitest'
import { setLocalValue } from '#el'
import { CORE_NAMESPACE, ZovTag } from '../document/index.ts'
import { createIterator, stampRows, visitRows } from '../model/index.ts'
import { buildNode } from '../node/building.ts'
import { clearDependents, findDependents } from '../node/dependents.ts'
import { processDestroy, processPreDestroy } from '../node/handler-calls.ts'
import { registerRenderers } from '../node/index.ts'
import { page } from '../node/page-root.ts'
import { renderElements, renderTogether } from '../node/rendering.ts'
import { updateNodes } from '../update/update-nodes.ts'

/** Four times as many rows should take at most about five times as long. */
const SIZES = [500, 2000, 8000]
const NINE_TIMES = { time: 0, iterations: 9, warmupTime: 0, warmupIterations: 3 }

registerRenderers('zov', {
  list: {
    createChildrenNodes(node) {
      stampRows(node, node.getAttribute('value'))
      return true
    },
    visitChildren: visitRows,
    create(node) {
      const root = document.createElement('main')
      const rows = createIterator(node.getAttribute('value'))
      while (rows.next()) root.append(...node.renderSubNodes(null, rows.getRowKey()))
      return root
    },
  },
  text: {
    create(node) {
      const root = document.createElement('span')
      root.textContent = node.getAttribute('value')
      return root
    },
    refresh(node) {
      document.getElementById(node.getId())!.textContent = node.getAttribute('value')
      return true
    },
    destroy() {},
  },
})

const container = document.createElement('div')
document.body.append(container)

function cacheRows(id: string, keys: string[]): void {
  const providers = Object.fromEntries(keys.map(key => [key, { name: `Line ${key}` }]))
  const value = { '.type': 'TreeBindings', id, treeNodeBindings: { keys, providers } }
  setLocalValue({ name: `#{${id}.collectionModel}`, value }, null, null)
}

function parseList(id: string): ZovTag {
  const text = `<zov:list xmlns:zov="${CORE_NAMESPACE}" var="row" value="#{${id}.collectionModel}">
    <zov:text value="#{row.name}"/>
  </zov:list>`
  return new ZovTag(null, new DOMParser().parseFromString(text, 'text/xml').documentElement)
}

function show(tag: ZovTag): void {
  clearDependents()
  page.root = tag.buildZovNode(null)!
  buildNode(page.root)
  renderTogether(() => container.replaceChildren(...renderElements(page.root!)))
}

for (const size of SIZES) {
  describe(`a list of ${size} rows`, () => {
    const id = `bindings.lines${size}`
    const keys = Array.from({ length: size }, (_, at) => `r${at}`)
    cacheRows(id, keys)
    const list = parseList(id)

    const makeByHand = () => {
      const root = document.createElement('main')
      for (const key of keys) {
        const element = document.createElement('span')
        element.id = key
        element.className = 'zov-node zov-text'
        element.textContent = `Line ${key}`
        root.append(element)
      }
      container.replaceChildren(root)
    }
    const change = () => {
      const path = `${id}.collectionModel.treeNodeBindings.providers`
      const changed = keys.flatMap(key => [...findDependents(`${path}['${key}'].name`).keys()])
      updateNodes(new Map(changed.map(node => [node, new Set(['value'])])))
    }
    const leave = () => {
      processPreDestroy($(container))
      processDestroy($(container))
      container.replaceChildren()
    }

    bench('the same elements by hand', makeByHand, NINE_TIMES)
    bench('is built and rendered', () => show(list), NINE_TIMES)
    bench('changes in every row', change, { ...NINE_TIMES, setup: () => show(list) })
    bench('is left', leave, {
      ...NINE_TIMES,
      setup: task => {
        task.opts.beforeEach = () => show(list)
      },
    })
  })
}
