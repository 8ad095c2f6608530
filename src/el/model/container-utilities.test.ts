import { expect, test, vi } from 'vitest'
import { startContainer } from '../../container/index.ts'
import { containerUtilities } from './container-utilities.ts'

test('the container receives exactly the parameters that page scripts pass', async () => {
  const container = startContainer({
    features: [{ id: 'crm', name: 'Customers', root: 'crm', file: 'feature.zov' }],
  })
  const ignore = () => {}
  const features = await new Promise(resolve =>
    containerUtilities.getFeatures((_, features) => resolve(features), ignore),
  )
  expect(features).toMatchObject([{ id: 'crm', name: 'Customers' }])
  containerUtilities.invokeContainerJavaScriptFunction('crm', 'greet', ['Ann', 'Bea'], ignore, ignore)
  containerUtilities.sendEmail({ to: 'a@b.example', subject: 'Hi' }, ignore, ignore)
  expect(container.requests.map(({ method, params }) => [method, params])).toEqual([
    ['getFeatures', []],
    ['invokeContainerJavaScriptFunction', ['crm', 'greet', ['Ann', 'Bea']]],
    ['sendEmail', [{ to: 'a@b.example', subject: 'Hi' }]],
  ])
})

test('without a container the failure callbacks are called immediately', () => {
  vi.stubGlobal('container', undefined)
  const [success, failed] = [vi.fn(), vi.fn()]
  containerUtilities.gotoSpringboard(success, [failed])
  expect(success).not.toHaveBeenCalled()
  expect(failed.mock.lastCall?.[1]).toMatchObject({ name: 'NoChannelAvailableException' })
  vi.unstubAllGlobals()
})
