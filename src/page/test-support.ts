import { type Application, type Container, startContainer } from '#container'
import { selectView, ViewHistoryItem } from '../controller/view-history.ts'
import '../el/publish.ts'
import { displayZovPage } from './display/index.ts'
import { CORE_NAMESPACE } from './document/index.ts'
import { registerRenderers } from './node/index.ts'
import { createBlock } from './utilities/index.ts'

registerRenderers('zov', { page: node => createBlock('', ...node.renderSubNodes()) })

/**
 * Shows a page with this content, on an application of the test's own. Its tags need handlers beforehand. The attributes
 * are those of the page itself.
 */
export async function showPage(
  content: string,
  application: Application = {},
  attributes = '',
): Promise<Container> {
  // The message of an earlier page would cover this one.
  document.querySelector<HTMLElement>('.zov-messages-btn')?.click()
  document.body.innerHTML = '<div id="bodyPage"></div>'
  const container = startContainer(application)
  const page = `<zov:page xmlns:zov="${CORE_NAMESPACE}" id="page" ${attributes}>${content}</zov:page>`
  const path = `data:text/xml,${encodeURIComponent(page)}`
  selectView(new ViewHistoryItem('page', path, 'slide'), true)
  await displayZovPage(path)
  return container
}
