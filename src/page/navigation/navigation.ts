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
import { waitForMotion } from '../utilities/motion.ts'
import { getObjectValue } from '../utilities/values.ts'
import { isTransitionAfterRender } from './transition-mode.ts'
import { getTransitionHandler } from './transitions.ts'

export const transition = {
  /** One view makes way for another: the user's touches are for neither. */
  isRunning: false,
}

/** Whether components react to the user: not during a page transition, not in a preview. */
export function acceptEvent(): boolean {
  return !transition.isRunning && !modes.dtmode
}

/** Settles when the user is where the last outcome has led him. */
let latest: Promise<void> = Promise.resolve()

/**
 * Goes where the outcome leads. An outcome that is an expression is a method, which answers the outcome. Resolves when
 * the user is there, or stays where he is. The next navigation begins there.
 */
export function doNavigation(outcome: string): Promise<void> {
  const uncover = coverPage()
  latest = latest.then(() => timed('zov.doNavigation', outcome, () => navigate(outcome))).finally(uncover)
  return latest
}

/** Notes a failure in the log, and tells the user, once for each navigation. */
type Report = (error: unknown) => void

async function navigate(action: string): Promise<void> {
  const reopen = closeView(findCurrentContainer())
  // What came before, such as the text that was being typed, still finds its page.
  await new Promise<void>(runAlone)
  const tellFailure = watchErrors()
  const report: Report = error => {
    log.error(`Navigation failed: ${describeError(error)}`)
    tellFailure()
  }
  try {
    const outcome = await resolveOutcome(action)
    // The handlers save what the user sees now, as routing makes the state of the next view current.
    processPreDestroy($(findCurrentContainer() ?? []))
    await showNextView(outcome, report)
  } catch (error) {
    report(error)
  } finally {
    reopen()
  }
}

/** Goes to the next view. When that cannot be shown, the user is back at the one that he has left. */
async function showNextView(outcome: string | null, report: Report): Promise<void> {
  const shown = ViewHistory.peek()
  let next = await findNextView(shown, outcome, report)
  const path = next.getVdlDocumentPath()
  if (path === null) return
  try {
    // First of all: as long as the document is not there, the page on screen stays as it is.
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

/** Neither the next view nor another can be shown, and the page on screen is dead. */
function beginAnew(error: unknown): void {
  log.error(`The feature begins anew: ${describeError(error)}`)
  location.reload()
}

/** An outcome as it stands, or the answer of the method that it names. A method that fails leads nowhere. */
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

/** Asks the controller. When it fails after the flow on screen has been left, the user is back at its caller. */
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
  closeCovers()
  processDestroy(leaving)
  removeIds(leaving)
  if (isTransitionAfterRender(false)) {
    const next = await displayZovPage(path)
    await duringTransition(changeViews(leaving, next, result))
  } else {
    const next = createViewContainer(path)
    await duringTransition(changeViews(leaving, $(next), result), displayZovPage(path, next))
  }
  prepareNextPages()
}

/** Look-ups by id must find the next page alone. Drawings refer to their own parts by id, and stay whole. */
function removeIds(leaving: JQuery): void {
  leaving.find('[id]').not('svg *').removeAttr('id')
}

/** Runs the transition to the next view. When it is over, and also when it fails, that view alone is there. */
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
    // Where it has got to.
    next.removeAttr('style')
  }
  page.classList.remove('moving')
  leaving.remove()
  next.removeClass('new showing').addClass('current')
}

async function duringTransition(...work: PromiseLike<unknown>[]): Promise<void> {
  transition.isRunning = true
  // When one part fails, the others still run to their end.
  await Promise.allSettled(work)
  transition.isRunning = false
  await Promise.all(work)
}
