import { bench, describe } from 'vitest'
import { addVariable, getLocalValue, setLocalValue, type TreeNodeIterator } from './index.ts'

const COLUMNS = ['a', 'b', 'c', 'd', 'e']

function cacheRows(id: string, count: number): TreeNodeIterator {
  const keys = Array.from({ length: count }, (_, at) => `k${at}`)
  const providers = Object.fromEntries(
    keys.map(key => [key, Object.fromEntries(COLUMNS.map(name => [name, key]))]),
  )
  const value = { '.type': 'TreeBindings', id, treeNodeBindings: { keys, providers } }
  setLocalValue({ name: `#{${id}.collectionModel}`, value }, null, null)
  return getLocalValue(`#{${id}.collectionModel.iterator}`)
}

describe('reading all rows by 5 expressions each: ten times the rows, ten times the time', () => {
  console.log = () => {}
  for (const count of [500, 5_000]) {
    const rows = cacheRows(`bindings.rows${count}`, count)
    bench(`${count} rows`, () => {
      for (let row = rows.localFirst(); row; row = rows.localNext()) {
        addVariable('row', row)
        for (const column of COLUMNS) getLocalValue(`#{row.${column}}`)
      }
    })
  }
})
