import { expect, test, vi } from 'vitest'
import { getScrollPosition, restoreScrollPosition } from './scroll-positions.ts'

function showList(...rows: Element[]): HTMLElement {
  const list = document.createElement('div')
  list.style.cssText = 'height: 100px; overflow: auto'
  list.append(...rows)
  document.body.append(list)
  return list
}

const row = document.createElement('p')
row.textContent = 'The only row'

test('an element that is removed no longer waits for more rows, even if another one has its rows', async () => {
  const list = showList(row)
  restoreScrollPosition(list, { scrollTop: 500 })
  expect(getScrollPosition(list).scrollTop).toBe(500)
  showList(row)
  list.remove()
  await vi.waitFor(() => expect(getScrollPosition(list).scrollTop).toBe(0))
})

test('a position that can be restored at once replaces one that is still awaited', async () => {
  row.style.height = '200px'
  const list = showList(row)
  restoreScrollPosition(list, { scrollTop: 500 })
  restoreScrollPosition(list, { scrollTop: 30 })
  row.style.height = '1000px'
  await new Promise(resolve => setTimeout(resolve, 100))
  expect(list.scrollTop).toBe(30)
})
