import { expect } from 'vitest'
import { flow, openFeature, view, waitUntilIdle } from './feature.ts'
import { test } from './harness.ts'

const TRANSITIONS = ['slide', 'slideUp', 'flip', 'fade']

const files = {
  'pages/home.xml': view(
    TRANSITIONS.map(name => `<zov:commandButton text="${name}" action="${name}"/>`).join(''),
  ),
  'pages/next.xml': view('<zov:commandButton text="Back" action="__back"/>'),
  'tavoc-mobile-config.xml': `
    <tavoc-mobile-config>
      <view id="home"><page>/pages/home.xml</page></view>
      <view id="next"><page>/pages/next.xml</page></view>
      <control-flow-rule>
        <from-activity-id>home</from-activity-id>
        ${TRANSITIONS.map(
          name => `
          <control-flow-case>
            <from-outcome>${name}</from-outcome>
            <to-activity-id>next</to-activity-id>
            <transition>${name}</transition>
          </control-flow-case>`,
        ).join('')}
      </control-flow-rule>
    </tavoc-mobile-config>`,
}

/**
 * Runs in the page. Waits for a transition, stops it at half time, and returns the offset of both views in parts of the
 * screen, how much of them is turned to the user, and their opacity. Meanwhile, it presses buttons and ends transitions
 * of their own, which must not affect the views.
 */
async function lookAtHalfTime(): Promise<{ leaving: string; coming: string }> {
  const views = () => [...document.querySelectorAll<HTMLElement>('.zov-view-container')]
  const isMoving = () => views().length === 2 && views().every(each => each.getAnimations().length > 0)
  while (!isMoving()) await new Promise(requestAnimationFrame)
  const motions = views().flatMap(each => each.getAnimations())
  for (const motion of motions) {
    motion.pause()
    motion.currentTime = (motion.effect!.getComputedTiming().duration as number) / 2
  }
  const [leaving, coming] = views().map(each => {
    const { transform, opacity } = getComputedStyle(each)
    const matrix = new DOMMatrix(transform)
    const [x, y] = [matrix.m41 / innerWidth, matrix.m42 / innerHeight].map(part => part.toFixed(2))
    return `${x} ${y}, seen ${Math.abs(matrix.m11).toFixed(2)}, opacity ${Number(opacity).toFixed(2)}`
  })
  for (const button of document.querySelectorAll<HTMLElement>('.zov-commandButton')) {
    button.dispatchEvent(new TransitionEvent('transitionend', { bubbles: true }))
    button.click()
  }
  await new Promise(resolve => setTimeout(resolve, 50))
  if (!isMoving()) throw new Error('A button has ended the transition.')
  for (const motion of motions) motion.finish()
  return { leaving: leaving!, coming: coming! }
}

const beside = (x: string, y: string) => `${x} ${y}, seen 1.00, opacity 1.00`
const turned = '0.00 0.00, seen 0.00, opacity 1.00'
const faded = '0.00 0.00, seen 1.00, opacity 0.50'

const HALF_TIME: Record<string, { on: [string, string]; back: [string, string]; query?: string }> = {
  slide: {
    on: [beside('-0.50', '0.00'), beside('0.50', '0.00')],
    back: [beside('0.50', '0.00'), beside('-0.50', '0.00')],
  },
  'slide, from right to left': {
    on: [beside('0.50', '0.00'), beside('-0.50', '0.00')],
    back: [beside('-0.50', '0.00'), beside('0.50', '0.00')],
    query: '&dir=rtl',
  },
  slideUp: {
    on: [beside('0.00', '-0.50'), beside('0.00', '0.50')],
    back: [beside('0.00', '0.50'), beside('0.00', '-0.50')],
  },
  flip: { on: [turned, turned], back: [turned, turned] },
  fade: { on: [faded, faded], back: [faded, faded] },
}

for (const [motion, { on, back, query }] of Object.entries(HALF_TIME)) {
  const name = motion.split(',')[0]!
  test(`a page comes by ${motion}, is half way at half time, and goes back the same way`, async ({
    phone,
  }) => {
    await phone.addInitScript('globalThis.__name = value => value')
    await openFeature(phone, { files, application: () => ({}) }, query)
    for (const [button, [leaving, coming], next] of [
      [name, on, 'Back'],
      ['Back', back, name],
    ] as const) {
      await phone.getByText(button, { exact: true }).waitFor()
      await phone.waitForFunction('!zov.transitioning')
      const halfTime = phone.evaluate(lookAtHalfTime)
      await phone.getByText(button, { exact: true }).tap()
      expect(await halfTime).toEqual({ leaving, coming })

      await phone.waitForFunction('!zov.transitioning')
      await phone.getByText(next, { exact: true }).waitFor()
      const views = await phone
        .locator('.zov-view-container')
        .evaluateAll(elements => elements.map(({ className, style }) => [className, style.cssText]))
      expect(views).toEqual([['zov-view-container current', '']])
    }
  })
}

test('an application whose transitions fail shows its pages without them', async ({
  phone,
  expectedErrors,
}) => {
  expectedErrors.push(/The transition "turn" failed/)
  await openFeature(phone, {
    files: {
      'pages/home.xml': view('<zov:commandButton text="Next" action="next"/>'),
      'pages/next.xml': view('<zov:commandButton text="Back" action="__back"/>'),
      'tavoc-mobile-config.xml': flow('home', 'next'),
    },
    application: () => ({}),
  })
  const goOn = async (transition: string) => {
    const [from, to] = (await phone.getByText('Next').isVisible()) ? ['Next', 'Back'] : ['Back', 'Next']
    await phone.evaluate(`zov.registerTransitionHandler('turn', ${transition})`)
    await phone.getByText(from).tap()
    await phone.getByText(from).waitFor({ state: 'detached' })
    await phone.getByText(to).waitFor()
    await waitUntilIdle(phone)
  }
  await phone.getByText('Next').waitFor()
  await goOn(`() => { throw new Error('broken') }`)
  await goOn(`() => Promise.reject(new Error('broken'))`)
  await goOn(`(from, to) => new Promise(() => to.removeClass('new').css('translate', '100%'))`)
  await goOn(`() => {}`)
})
