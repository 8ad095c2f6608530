import $ from 'jquery'
import { Deferred, type Promised } from '#base'
import { addBatchDataChangeListener, flushGetValueBatchRequest, startGetValueBatchRequest } from '#el'
import { loadPageDocument } from '../document/page-document.ts'
import type { ZovTag } from '../document/zov-tag.ts'
import { buildNode } from '../node/building.ts'
import { clearDependents } from '../node/dependents.ts'
import { page } from '../node/page-root.ts'
import { renderElements, renderTogether } from '../node/rendering.ts'
import { ZovNode } from '../node/zov-node.ts'
import { describeError, log } from '../platform/debug-log.ts'
import { timed } from '../platform/timed.ts'
import { runAlone } from '../update/critical-section.ts'
import { applyDataChanges, handleBatchDataChange } from '../update/data-changes.ts'
import { loadFeatureIncludes } from './feature-includes.ts'
import { hideLoadingIndicatorOnlyIfFirstTime, showLoadingIndicator } from './loading-indicator.ts'
import { preparePageData } from './page-data.ts'
import { createViewContainer, findCurrentContainer } from './view-container.ts'

/**
 * Shows a page document of the feature. Resolves with its view container, which a transition then makes current; the
 * first page becomes current at once. Rejects when the document cannot be read, and leaves the page on screen as it is.
 */
export function displayZovPage(
  path: string,
  container?: HTMLElement,
): Promised<[container: JQuery], [reason: unknown]> {
  const displayed = new Deferred<[JQuery], [unknown]>()
  showLoadingIndicator()
  runAlone(async () => {
    try {
      displayed.resolve($(await display(path, container)))
    } catch (error) {
      log.error(describeError(error))
      displayed.reject(error)
    } finally {
      hideLoadingIndicatorOnlyIfFirstTime()
    }
  })
  return displayed
}

async function display(path: string, prepared?: HTMLElement): Promise<HTMLElement> {
  addBatchDataChangeListener(handleBatchDataChange)
  const included = loadFeatureIncludes()
  const tag = await loadPageDocument(path)
  // From here on the bindings are those of the new page.
  await timed('zov.GetPagetInitContext', path, () => Promise.all([preparePageData(path, tag), included]))
  const root = await timed('zov.buildZovNodeTree', path, () => buildNodes(tag))

  const container = prepared ?? createViewContainer(path)
  await timed('zov.render', path, () =>
    renderTogether(() => {
      container.replaceChildren(...renderElements(root))
      if (!findCurrentContainer()) container.classList.replace('new', 'current')
    }),
  )
  // Screen readers announce the title first.
  document.title = container.querySelector('[role=heading]')?.textContent ?? ''
  return container
}

/** Creates the nodes and waits for missing values, which a single request fetches. */
async function buildNodes(tag: ZovTag): Promise<ZovNode> {
  const root = new ZovNode(null, tag)
  clearDependents()
  page.root = root
  const build = new Deferred<[ZovNode]>()
  page.build = build
  try {
    startGetValueBatchRequest()
    let answered: Promise<void>
    try {
      buildNode(root)
    } finally {
      answered = new Promise(flushGetValueBatchRequest)
    }
    await answered
    applyDataChanges()
  } finally {
    page.build = null
    build.resolve(root)
  }
  return root
}
