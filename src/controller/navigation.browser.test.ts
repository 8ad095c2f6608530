import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { isJavaAvailable, removeVariable, setContext, setVariable } from '#el'
import { type Container, startContainer } from '../container/index.ts'
import '../el/publish.ts'
import { TavocContext, ViewHistory } from './context.ts'
import { feature } from './feature.ts'
import { NavigationHandler } from './navigation-handler.ts'
import type { NavigationResult } from './navigation-result.ts'
import type { InitialViewRequest } from './routing/first-view.ts'
import { registerViewHistoryListener } from './view-history.ts'

let container: Container
/** The notifications that the page runtime receives from the view history. */
let heard: string[]

beforeEach(() => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  heard = []
  registerViewHistoryListener({
    setQvContextInstance: (item, isNew) => heard.push(`${isNew ? 'new' : 'again'} ${item.zovPage}`),
    removeQvContextInstance: item => heard.push(`gone ${item.zovPage}`),
  })
})

afterEach(() => vi.restoreAllMocks())

/** Starts a feature of the fixtures, with beans in the Java layer, and shows its first view. */
async function start(name: string, entryPoint: string, beans = {}, inputs = {}): Promise<unknown[]> {
  container = startContainer({ beans })
  for (const name of Object.keys(beans)) removeVariable(name)
  await initialize(name)
  return showFirstView({ entryPoint, inputParams: inputs })
}

function initialize(name: string): Promise<void> {
  feature.root = `/src/controller/fixtures/${name}`
  TavocContext.reinitialize()
  return new Promise((resolve, reject) => TavocContext.initialize(resolve, reject))
}

function showFirstView(request: InitialViewRequest): Promise<unknown[]> {
  return new Promise<NavigationResult>((resolve, reject) =>
    NavigationHandler.getInitialViewId(
      request,
      (_, result) => resolve(result),
      (_, message) => reject(message),
    ),
  ).then(show)
}

/** Navigates from the view on screen with an outcome. */
function navigate(outcome: string): Promise<unknown[]> {
  return new Promise<NavigationResult>((resolve, reject) =>
    NavigationHandler.handleNavigation(
      { currentViewId: ViewHistory.peek()?.viewId, outcome },
      (_, result) => resolve(result),
      (_, message) => reject(message),
    ),
  ).then(show)
}

/** Makes the page's binding context current, as the page runtime does, and returns what is to be shown. */
async function show(result: NavigationResult): Promise<unknown[]> {
  const page = result.getVdlDocumentPath()
  if (page && isJavaAvailable()) await new Promise((resolve, reject) => setContext(page, resolve, reject))
  const kind = result.isNewViewId() ? 'new' : result.isBackNavigation() ? 'back' : 'same'
  return [kind, result.getViewId(), page, result.getTransitionType()]
}

/** Returns the requests to the Java layer since the last call, each with the names that it contains. */
function takeRequests(): string[] {
  const requests = container.requests
    .splice(0)
    .flatMap(request =>
      request.method === 'processBatchRequests'
        ? (request.params[1] as unknown as typeof container.requests)
        : request,
    )
  return requests.map(({ method, params }) => {
    const subjects = [params[0] ?? []].flat() as any[]
    const names = subjects.map(subject => subject.beanName ?? subject.name ?? subject)
    return [method, ...new Set(names)].join(' ').trim()
  })
}

const order = {
  customer: 'Ada',
  state: 'new' as unknown,
  express: false,
  isHuge: false,
  isLarge: true,
  isSmall: true,
  save: (customer: string): unknown => (customer === 'Ada' ? 'saved' : 'refused'),
}

test('an outcome leads through guards, a router and a method call to the next view', async () => {
  const beans = { order: { ...order } }
  expect(await start('orders', 'order.zov', beans)).toEqual(['new', '/order', '/order.zov', ''])
  takeRequests()

  expect(await navigate('submit')).toEqual(['new', '/receipt', '/receipt.zov', 'fade'])
  expect(takeRequests()).toEqual([
    'getValue #{order.express}',
    'getValue #{order.isHuge}',
    'getValue #{order.isLarge}',
    'getContextId',
    'setContext @save',
    'getValue #{order.customer}',
    'evaluateMethodExpression #{order.save}',
    'setValue #{order.state}',
    'setContext /order.zov',
    'setContext /receipt.zov',
  ])
  expect(beans.order.state).toBe('saved')
})

test('a method that returns false has the outcome "false", and false is stored as its result', async () => {
  const beans = { order: { ...order, save: () => false } }
  await start('orders', 'order.zov', beans)
  expect(await navigate('submit')).toEqual(['same', null, null, 'slide'])
  expect(console.log).toHaveBeenCalledWith(expect.stringContaining('the outcome "false" of @save'))
  expect(beans.order.state).toBe(false)
})

test('going to the view on screen adds nothing to the history', async () => {
  await start('orders', 'order.zov', { order })
  expect(await navigate('again')).toEqual(['same', '/order', '/order.zov', 'slide'])
  expect(heard).toEqual(['new /order.zov', 'again /order.zov'])
  await expect(navigate('__back')).rejects.toBe('back navigation is not valid from the current view')
})

test('a page that is not a view of the flow has its path as its id, and follows the rules for all views', async () => {
  expect(await start('orders', 'plain.zov')).toEqual(['new', 'plain.zov', 'plain.zov', ''])
  expect(await navigate('again')).toEqual(['new', '/order', '/order.zov', 'slide'])
  expect(await navigate('_BACK_BUTTON:')).toEqual(['back', 'plain.zov', 'plain.zov', 'slide'])
})

test('a failure of the Java layer is reported with its message, and the page keeps its binding context', async () => {
  const save = () => {
    throw new Error('Out of stock')
  }
  await start('orders', 'order.zov', { order: { ...order, save } })
  await expect(navigate('submit')).rejects.toBe('Out of stock')
  expect(takeRequests().at(-1)).toBe('setContext /order.zov')

  await start('orders', 'order.zov', { order: { ...order, express: true } })
  container.failNext('getValue')
  await expect(navigate('submit')).rejects.toBe(
    'TAVOc: evaluation of control flow guard condition failed: #{order.express}',
  )
  expect(await navigate('submit')).toEqual(['new', '/wrong', '/wrong.zov', 'slide'])
})

function rating() {
  const calls: string[] = []
  const note = (name: string) => () => void calls.push(name)
  return {
    ...{ begin: note('begin'), open: note('open'), close: note('close'), end: note('end') },
    calls,
    before: 0,
    opinion: false,
    liked: null,
  }
}

test('a called flow receives 0 and returns false, and neither counts as missing', async () => {
  const beans = { rating: rating() }
  await start('ratings', 'home.zov', beans)
  expect(takeRequests()).toContain('setBeanDefinitions shop basket')

  expect(await navigate('rate')).toEqual(['new', '/rating/stars', '/stars.zov', 'slide'])
  expect(takeRequests()).toEqual([
    'getContextId',
    'setContext @rate',
    'evaluateMethodExpression #{rating.begin}',
    'getValue #{rating.before}',
    'pushPageFlowScope',
    'setBeanDefinitions shop draft',
    'setValue #{pageFlowScope.stars}',
    'evaluateMethodExpression #{rating.open}',
    'setContext /home.zov',
    'setContext /stars.zov',
  ])
  expect(container.read('#{pageFlowScope.stars}')).toBe(0)

  expect(await navigate('done')).toEqual(['new', '/thanks', '/thanks.zov', 'slide'])
  expect(takeRequests()).toEqual([
    'getContextId',
    'setContext flows/rating.xml#rating@rated',
    'evaluateMethodExpression #{rating.close}',
    'getValue #{rating.opinion} #{pageFlowScope.stars}',
    'popPageFlowScope',
    'setBeanDefinitions shop basket',
    'setValue #{rating.liked} #{pageFlowScope.stars}',
    'evaluateMethodExpression #{rating.end}',
    'setContext /stars.zov',
    'setContext /thanks.zov',
  ])
  expect(beans.rating.liked).toBe(false)
  expect(container.read('#{pageFlowScope.stars}')).toBe(0)
  expect(beans.rating.calls).toEqual(['begin', 'open', 'close', 'end'])
})

test('the called flow and its input parameters can be given by expressions', async () => {
  const beans = { flow: 'flows/faults.xml#needsInput', inputs: { id: '', undeclared: 1 } }
  await start('faults', 'home.zov', beans)
  expect(await navigate('call')).toEqual(['new', '/needsInput/first', '/first.zov', 'slide'])
  expect(takeRequests()).toContain('setValue #{pageFlowScope.id}')
  expect(container.read('#{pageFlowScope.id}')).toBe('')
})

test('back navigation does not lead into a flow that has returned, and other navigation still works', async () => {
  await start('ratings', 'home.zov', { rating: rating() })
  await navigate('rate')
  await navigate('done')
  await expect(navigate('__back')).rejects.toBe('back navigation is not valid from the current view')
  expect(await navigate('home')).toEqual(['new', '/home', '/home.zov', 'slide'])
  expect(await navigate('__back')).toEqual(['back', '/thanks', '/thanks.zov', 'slide'])
})

test('back navigation leads through a called flow and out of it', async () => {
  await start('ratings', 'home.zov', { rating: rating() })
  await navigate('rate')
  await navigate('words')
  heard = []
  expect(await navigate('__back')).toEqual(['back', '/rating/stars', '/stars.zov', 'flip'])
  expect(await navigate('__back')).toEqual(['back', '/home', '/home.zov', 'slide'])
  expect(heard).toEqual(['gone /words.zov', 'again /stars.zov', 'gone /stars.zov', 'again /home.zov'])
  expect(takeRequests()).toContain('popPageFlowScope')
  expect(await navigate('rate')).toEqual(['new', '/rating/stars', '/stars.zov', 'slide'])
})

test('a return for which the caller has no rule shows the calling view again', async () => {
  await start('ratings', 'home.zov', { rating: rating() })
  await navigate('rate')
  expect(await navigate('cancel')).toEqual(['same', '/home', '/home.zov', 'slide'])
  expect(heard.slice(-2)).toEqual(['gone /stars.zov', 'again /home.zov'])
  expect(console.log).not.toHaveBeenCalledWith(expect.stringContaining('nothing follows'))
})

test('a failure after a flow has been left does not lead back into it', async () => {
  const end = () => {
    throw new Error('No network')
  }
  await start('ratings', 'home.zov', { rating: { ...rating(), end } })
  await navigate('rate')
  await expect(navigate('done')).rejects.toBe('No network')
  expect(heard.slice(-2)).toEqual(['gone /stars.zov', 'again /home.zov'])
  expect(await navigate('rate')).toEqual(['new', '/rating/stars', '/stars.zov', 'slide'])
})

test('a feature may begin with a task flow, from whose first view there is no way back', async () => {
  const first = await start('ratings', 'flows/rating.xml#rating', { rating: rating() }, { stars: 3 })
  expect(first).toEqual(['new', '/rating/stars', '/stars.zov', 'slide'])
  expect(container.read('#{pageFlowScope.stars}')).toBe(3)
  await expect(navigate('__back')).rejects.toBe('back navigation is not valid from the current view')
  expect(await navigate('done')).toEqual(['same', null, null, 'slide'])
  expect(await navigate('words')).toEqual(['new', '/rating/words', '/words.zov', 'flip'])
})

test.each([
  ['nobody', '', 'TAVOc: failed to find activity: @nobody in tavoc-mobile-config.xml'],
  ['pageless', '', 'TAVOc: view without a page: @pageless in tavoc-mobile-config.xml'],
  ['call', 'flows/none.xml#a', 'task flow DOM is null: flows/none.xml#a'],
  [
    'call',
    'flows/malformed.xml#a',
    /^flows\/malformed.xml#a is not well-formed XML: error on line 1 at column/,
  ],
  ['call', 'flows/faults.xml#none', 'failed to find task flow definition: flows/faults.xml#none'],
  ['call', 'flows/faults.xml', 'unable to parse TaskFlowId:flows/faults.xml'],
  ['call', null, 'unable to parse TaskFlowId:null'],
  ['call', 'flows/faults.xml#needsInput', 'TAVOc: required task flow input parameter [id] not provided.'],
  [
    'call',
    'flows/faults.xml#noStart',
    'TAVOc: task flow without a default activity: flows/faults.xml#noStart',
  ],
  [
    'call',
    'flows/faults.xml#unknownStart',
    'TAVOc: failed to find activity: flows/faults.xml#unknownStart@nobody',
  ],
  ['call', 'flows/faults.xml#brokenStart', 'There is no bean or scope "nobody".'],
])('"%s" to %s fails with one message, and the next navigation works', async (outcome, flow, message) => {
  await start('faults', 'home.zov', { flow, inputs: null })
  await expect(navigate(outcome)).rejects.toEqual(
    typeof message === 'string' ? message : expect.stringMatching(message),
  )
  expect(await navigate('home')).toEqual(['same', '/home', '/home.zov', 'slide'])
})

test('an outcome that leads to no view changes nothing', async () => {
  await start('faults', 'home.zov', { flow: 'flows/faults.xml#noView', inputs: null })
  for (const [outcome, lost] of [
    ['unheard of', '"unheard of" of @home in tavoc-mobile-config.xml'],
    ['nowhere', '"nowhere" of @home in tavoc-mobile-config.xml'],
    ['call', '"unanswered" of flows/faults.xml#noView@router'],
  ] as const) {
    expect(await navigate(outcome)).toEqual(['same', null, null, 'slide'])
    expect(console.log).toHaveBeenCalledWith(expect.stringContaining(lost))
  }
  expect(heard).toEqual(['new /home.zov'])
  expect(await navigate('home')).toEqual(['same', '/home', '/home.zov', 'slide'])
})

test('a task-flow document is read once', async () => {
  const open = vi.spyOn(XMLHttpRequest.prototype, 'open')
  await start('ratings', 'home.zov', { rating: rating() })
  for (const outcome of ['rate', 'done', 'home', 'rate']) await navigate(outcome)
  const read = open.mock.calls.filter(([, address]) => String(address).endsWith('rating.xml'))
  expect(read).toHaveLength(1)
})

test('without a Java layer values come from the local cache, and methods and scopes are skipped', async () => {
  Reflect.deleteProperty(globalThis, 'container')
  await initialize('orders')
  await showFirstView({ entryPoint: 'order.zov' })
  setVariable('order', { ...order, express: true })
  expect(await navigate('submit')).toEqual(['new', '/wrong', '/wrong.zov', 'slide'])

  await initialize('faults')
  await showFirstView({ entryPoint: 'home.zov' })
  await expect(navigate('circle')).rejects.toMatch(
    'TAVOc: no view after 1000 activities, the last one: @circle',
  )
})

test('the controller is initialized only once, and requires a configuration', async () => {
  startContainer()
  TavocContext.reinitialize()
  expect(() => ViewHistory.peek()).toThrow('TAVOc: TavocContext is not initialized.')
  feature.root = '/src/controller/fixtures/none'
  const success = vi.fn()
  expect(() => TavocContext.initialize(success, success)).toThrow(
    'bootstrap metadata document tavoc-mobile-config.xml is null',
  )
  TavocContext.initialize(success, success)
  expect(ViewHistory.peek()).toBeUndefined()
  TavocContext.finalize()
  expect(() => ViewHistory.peek()).toThrow('TAVOc: TavocContext has already been finalized.')
  expect(success).not.toHaveBeenCalled()
})

test.for([
  ['pushPageFlowScope', 'failed to find task flow definition'],
  ['setBeanDefinitions', undefined],
] as const)(
  'a start fails if %s fails, and the flow stays as far as it was entered',
  async ([method, missing]) => {
    container = startContainer({})
    container.failNext(method, new Error('We are closed.'))
    await expect(initialize('orders')).rejects.toBe('We are closed.')
    const shown = showFirstView({ entryPoint: 'order.zov' })
    if (missing) await expect(shown).rejects.toContain(missing)
    else expect(await shown).toEqual(['new', '/order', '/order.zov', ''])
  },
)
