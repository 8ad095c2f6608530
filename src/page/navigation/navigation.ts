import $ from 'jquery'
import {
  giveUpView,
  NavigationHandler,
  type NavigationRequest,
  NavigationResult,
  ViewHistory,
  type ViewHistoryItem,
} from '#controller'
import { invoke, level } from '#el'
import { closeCovers, closeView } from '../display/covers.ts'
import { displayZovPage } from '../display/display-page.ts'
import { coverPage } from '../display/loading-indicator.ts'
import { prepareNextPages } from '../display/prepare-next.ts'
import { createViewContainer, findBodyPage, findCurrentContainer } from '../display/view-container.ts'
import { loadPageDocument } from '../document/page-document.ts'
import { watchErrors } from '../messages/error-handler.ts'
import { getElsFromString } from '../model/expressions.ts'
import { processDestroy, processPreDestroy } from '../node/handler-calls.ts'
import { describeError, log } from '../platform/debug-log.ts'
import { logMessage } from '../platform/log-message.ts'
import { modes } from '../platform/modes.ts'
import { timed } from '../platform/timed.ts'
import { runAlone } from '../update/critical-section.ts'
import { holdRequests } from '../update/data-changes.ts'
import { waitForMotion } from '../utilities/motion.ts'
import { getObjectValue } from '../utilities/values.ts'
import { isTransitionAfterRender } from './transition-mode.ts'
import { getTransitionHandler } from './transitions.ts'

export const transition = {
  /** Set while one view replaces another. Touches are ignored during that time. */
  isRunning: false,
}

/** Whether components react to the user: not during a page transition, and not in a preview. */
export function acceptEvent(): boolean {
  return !transition.isRunning && !modes.dtmode
}

/** Settles when the latest navigation has ended. */
let latest: Promise<void> = Promise.resolve()

/**
 * Navigates by an outcome. If it is an expression, it names a method that returns the outcome. Resolves when the next
 * view is shown, or when it is clear that the user stays. Navigations run one after the other.
 */
export function doNavigation(outcome: string): Promise<void> {
  const uncover = coverPage()
  const run = () => timed('zov.doNavigation', outcome, () => navigate(outcome))
  // The next navigation runs even if this one is rejected.
  latest = latest.then(run, run).finally(uncover)
  return latest
}

/** Logs a failure and tells the user, once for each navigation. */
type Report = (error: unknown) => void

async function navigate(action: string): Promise<void> {
  const reopen = closeView(findCurrentContainer())
  // Work that is already queued, such as writing the text that was being typed, still needs the current page.
  await new Promise<void>(runAlone)
  const tellFailure = watchErrors()
  const report: Report = error => {
    log.error(`Navigation failed: ${describeError(error)}`)
    tellFailure()
  }
  try {
    const outcome = await resolveOutcome(action)
    // Called before routing, which makes the state of the next view current: handlers save what the user sees now.
    processPreDestroy($(findCurrentContainer() ?? []))
    // While activities run, the Java layer has their bindings and beans, not those of the page on screen.
    const release = holdRequests()
    await showNextView(outcome, report).finally(release)
  } catch (error) {
    report(error)
  } finally {
    reopen()
  }
}

/** Shows the next view, or returns to the previous one if that is impossible. */
async function showNextView(outcome: string | null, report: Report): Promise<void> {
  const shown = ViewHistory.peek()
  let next = await findNextView(shown, outcome, report)
  const path = next.getVdlDocumentPath()
  if (path === null) return
  try {
    // Loaded first, so that the page on screen stays as it is until the document is available.
    await loadPageDocument(path)
  } catch (error) {
    report(error)
    next = await giveUpView(shown)
    if (ViewHistory.peek() === shown) return
  }
  try {
    await changePages(next)
  } catch (error) {
    report(error)
    await giveUpView(shown).then(changePages).catch(beginAnew)
  }
}

/** Reloads the feature. Called when no view can be shown and the page on screen has already been destroyed. */
function beginAnew(error: unknown): void {
  log.error(`The feature begins anew: ${describeError(error)}`)
  location.reload()
}

/** Returns an outcome, or the result of the method that it names. When the method fails, there is no navigation. */
function resolveOutcome(action: string): Promise<string | null> {
  if (getElsFromString(action).length === 0) return Promise.resolve(action)
  return new Promise((resolve, reject) =>
    invoke(
      action,
      [],
      'java.lang.String',
      [],
      (_request, outcome) => resolve(getObjectValue(outcome)),
      (_request, exception) => reject(new Error(`${action}: ${exception?.message ?? exception}`)),
    ),
  )
}

/**
 * Asks the controller for the next view. If that fails after the current flow was left, the user returns to its caller.
 */
async function findNextView(
  shown: ViewHistoryItem | undefined,
  outcome: string | null,
  report: Report,
): Promise<NavigationResult> {
  try {
    return await route({ currentViewId: shown?.viewId, outcome })
  } catch (error) {
    const current = ViewHistory.peek()
    if (!shown || !current || current === shown) throw error
    report(error)
    return new NavigationResult(false, true, current.viewId, current.zovPage, shown.transitionType, false)
  }
}

function route(request: NavigationRequest): Promise<NavigationResult> {
  return new Promise((resolve, reject) =>
    NavigationHandler.handleNavigation(
      request,
      (_request, result) => resolve(result),
      (_request, message) => reject(new Error(message)),
    ),
  )
}

async function changePages(result: NavigationResult): Promise<void> {
  const path = result.getVdlDocumentPath()!
  const leaving = $(findCurrentContainer() ?? [])
  const covers = closeCovers()
  processDestroy(leaving)
  removeIds(leaving.add(covers))
  if (isTransitionAfterRender(false)) {
    const next = await displayZovPage(path)
    await duringTransition(changeViews(leaving, next, result))
  } else {
    const next = createViewContainer(path)
    await duringTransition(changeViews(leaving, $(next), result), displayZovPage(path, next))
  }
  prepareNextPages()
}

/**
 * Removes the ids in the leaving view and its popups, so that only elements of the next page are found by id. Drawings
 * refer to their own parts by id, so they keep theirs.
 */
function removeIds(leaving: JQuery): void {
  leaving.find('[id]').not('svg *').removeAttr('id')
}

/** Runs the transition to the next view. When it has ended or failed, only the next view remains. */
async function changeViews(leaving: JQuery, next: JQuery, result: NavigationResult): Promise<void> {
  const handler = getTransitionHandler(result.getTransitionType())
  const page = findBodyPage()
  page.classList.add('moving')
  try {
    if (handler) {
      const isOver = await waitForMotion(handler(leaving, next, result.isBackNavigation()))
      if (!isOver) throw new Error('it does not end')
    } else logMessage(level.WARNING, 'doNavigation', 'MSG_NOT_TRANSITIONING')
  } catch (error) {
    log.error(`The transition "${result.getTransitionType()}" failed: ${describeError(error)}`)
    // Removes the styles of the interrupted transition.
    next.removeAttr('style')
  }
  page.classList.remove('moving')
  leaving.remove()
  next.removeClass('new showing').addClass('current')
}

async function duringTransition(...work: PromiseLike<unknown>[]): Promise<void> {
  transition.isRunning = true
  // If one part fails, the others still run to their end.
  await Promise.allSettled(work)
  transition.isRunning = false
  await Promise.all(work)
}
