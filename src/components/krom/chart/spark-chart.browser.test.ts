import { expect, test, vi } from 'vitest'
import { showSales } from '../test-support.ts'

test('a spark chart positions its values by date, in whatever order the rows are', async () => {
  const days = ['2026-01-02', '2026-01-11', '2026-01-01']
  const rows = days.map((quarter, total) => ({ id: quarter, region: '', quarter, total }))
  await showSales(
    `<krom:sparkChart var="row" value="#{shop.sales.collectionModel}" inlineStyle="width: 200px; height: 40px">
      <zov:facet name="dataStamp"><krom:sparkDataItem date="#{row.quarter}" value="#{row.total}"/></zov:facet>
    </krom:sparkChart>`,
    rows,
  )
  const points = () => document.querySelector('svg polyline')?.getAttribute('points')?.trim().split(/[ ,]+/)
  await vi.waitFor(() => expect(points()).toHaveLength(6))
  const [first, , second, , third] = points()!.map(Number)
  expect((third! - first!) / (second! - first!)).toBeCloseTo(10, 0)
})
