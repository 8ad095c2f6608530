import '../common-tags/publish.ts'
import '#legend'
import '#chart'
import '#gauge'
import '../../toolkit/spark-chart/index.ts'
import '../../toolkit/svg/index.ts'
import '../converter/index.ts'
import '../list-view/index.ts'
import '../../styles/krom.css'
import './index.ts'
import { type Application, Collection, type Container } from '#container'
import { removeVariable } from '#el'
import { createBlock, registerRenderers } from '#page'
import { showPage } from '../../page/test-support.ts'

export interface Sale {
  id: string
  region: string
  quarter: string
  total: number
}

registerRenderers('zov', { group: node => createBlock('', ...node.renderSubNodes()) })

/** Shows a page whose tags find the sales at `#{shop.sales.collectionModel}`, in ranges of 25 rows. */
export async function showSales(
  content: string,
  rows: Sale[],
  members: object = {},
): Promise<{ container: Container; shop: any }> {
  removeVariable('shop') // left over from an earlier test
  const shop = { sales: new Collection(rows, { key: 'id' }), ...members }
  const application: Application = { beans: { shop } }
  const container = await showPage(
    `<zov:group xmlns:krom="urn:quorix:tavoqv:krom">${content}</zov:group>`,
    application,
  )
  return { container, shop }
}
