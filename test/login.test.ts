import { chromium, type Page } from 'playwright-core'
import { describe, expect, onTestFinished } from 'vitest'
import { findChromium } from '../build/chromium.ts'
import { createFinger, middleOf } from './finger.ts'
import { test } from './harness.ts'

async function openLogin(page: Page): Promise<void> {
  await page.goto('login.html')
  await page.getByRole('heading', { name: 'Field Sales' }).waitFor()
}

/** Closes the next alert of the page and returns its message. */
async function nextAlert(page: Page): Promise<string> {
  const dialog = await page.waitForEvent('dialog')
  await dialog.accept()
  return dialog.message()
}

/** Makes the container record logins without answering them. */
const keepLogins = (page: Page) =>
  page.evaluate(() => {
    const logins: string[] = []
    const { Security } = (window as any).container.internal.device.integration
    Security.featureLogin = (username: string) => logins.push(username)
    Object.assign(window, { logins })
  })

const button = (page: Page) => page.getByRole('button', { name: 'Login' })
const overlay = (page: Page) => page.locator('#zov-loading')

describe('login page', () => {
  test('signs in on a phone, and no log or address contains the password', async ({ phone }) => {
    const lines: string[] = []
    phone.on('console', message => lines.push(message.text()))
    phone.on('request', request => lines.push(request.url()))
    await openLogin(phone)
    await phone.evaluate('tavo.qv.log.Framework.init(tavo.qv.log.level.ALL)')
    await phone.fill('#username', 'ada')
    await phone.fill('#password', 'welcome')
    // A password manager may do this.
    await phone.evaluate('document.forms[0].requestSubmit()')
    await button(phone).tap()
    await phone.waitForURL(/bootstrap\.html\?featureRoot=home/)
    expect(lines.filter(line => /welcome|jrypbzr/i.test(line))).toEqual([])
  })

  test('is free and has no password when the user goes back to it', async ({ site }) => {
    // Unlike other tests, this one needs the browser to keep the pages that the user has left.
    const ignoreDefaultArgs = ['--disable-back-forward-cache']
    const browser = await chromium.launch({ executablePath: findChromium(), ignoreDefaultArgs })
    onTestFinished(() => browser.close())
    const page = await browser.newPage({ baseURL: site.address })
    await openLogin(page)
    await page.fill('#username', 'ada')
    await page.fill('#password', 'welcome')
    await button(page).click()
    await page.waitForURL(/bootstrap/)
    await page.evaluate('void history.back()')
    await expect.poll(() => page.url()).toMatch(/login/)
    expect(await page.inputValue('#password')).toBe('')
    expect(await overlay(page).isVisible()).toBe(false)
  })

  test('shows why a login was refused, and uncovers the page', async ({ tablet }) => {
    await openLogin(tablet)
    await tablet.evaluate('container.standIn.delay = 100')
    await tablet.fill('#username', 'ada')
    await tablet.fill('#password', 'guess')
    const alert = nextAlert(tablet)
    await tablet.keyboard.press('Enter')
    await overlay(tablet).waitFor({ state: 'visible' })
    expect(await alert).toBe('The user name or the password is wrong.')
    await overlay(tablet).waitFor({ state: 'hidden' })
    await tablet.fill('#password', 'welcome')
    await button(tablet).click()
    await tablet.waitForURL(/bootstrap/)
  })

  test('sends one login at a time, however long Enter is held, and the next one after the response', async ({
    tablet,
  }) => {
    await openLogin(tablet)
    await keepLogins(tablet)
    await tablet.fill('#username', 'ada')
    await tablet.fill('#password', 'guess')
    const count = async () => {
      // The overlay is drawn before a login is sent.
      await tablet.waitForTimeout(50)
      return tablet.evaluate('logins.length')
    }
    await tablet.locator('#username').dispatchEvent('keydown', { key: 'Enter', isComposing: true })
    expect(await count()).toBe(0)
    await tablet.keyboard.down('Enter')
    await tablet.keyboard.down('Enter')
    expect(await count()).toBe(1)
    const alert = nextAlert(tablet)
    await tablet.evaluate(`displayQuorixErrorMessage('No.', 'Login')`)
    await alert
    await tablet.keyboard.down('Enter')
    expect(await count()).toBe(1)
    await tablet.keyboard.up('Enter')
    for (const _ of [1, 2]) await tablet.keyboard.press('Enter')
    expect(await count()).toBe(2)
  })

  test('reports a login that is never answered, but not after a login has opened a feature', async ({
    phone,
  }) => {
    const told: string[] = []
    phone.on('dialog', dialog => {
      told.push(dialog.message())
      dialog.accept()
    })
    await phone.clock.install()
    await openLogin(phone)
    await keepLogins(phone)
    await phone.fill('#username', 'ada')
    await phone.fill('#password', 'welcome')
    await button(phone).tap()
    await phone.clock.runFor(31_000)
    expect(told).toEqual(['The login was not answered. Please try again.'])
    await overlay(phone).waitFor({ state: 'hidden' })

    await button(phone).tap()
    await phone.evaluate(`Object.defineProperty(document, 'hidden', { value: true, writable: true })`)
    await phone.clock.runFor(60_000)
    // The user has logged out.
    await phone.evaluate('document.hidden = false; onTAVOMobileActivation()')
    await phone.clock.runFor(60_000)
    expect(told).toHaveLength(1)
    expect(await phone.evaluate('logins')).toEqual(['ada', 'ada'])
  })

  test("is shown in the user's language", async ({ phone }) => {
    await phone.route('**/TAVOInfoBundle_fr.js', async route => {
      await new Promise(resolve => setTimeout(resolve, 300))
      await route.continue()
    })
    await phone.goto('login.html?lang=fr')
    for (const label of ["Nom d'utilisateur", 'Mot de passe']) await phone.getByLabel(label).fill('ada')
    await phone.getByRole('button', { name: 'Se connecter' }).waitFor()
    await phone.evaluate('onTAVOMobileActivation()')
    await phone.getByRole('heading', { name: 'Bienvenue' }).waitFor()
  })

  test('asks for a missing user name or password', async ({ phone }) => {
    await openLogin(phone)
    await phone.fill('#username', 'ada')
    const alert = nextAlert(phone)
    await button(phone).tap()
    expect(await alert).toBe('Error: You must enter username and password.')
    await overlay(phone).waitFor({ state: 'hidden' })
  })

  test('reports errors in English before the catalogs are loaded', async ({ phone }) => {
    await phone.addInitScript(`Object.defineProperty(window, 'onBodyLoad', { value() {} })`)
    const alert = nextAlert(phone)
    await phone.goto('login.html')
    expect(await alert).toMatch(/^In Script - Define onBodyLoad - ERROR: /)
  })

  test('a failing security service neither leaves the page covered nor reveals the password', async ({
    phone,
  }) => {
    await openLogin(phone)
    await phone.evaluate(`container.internal.device.integration.Security.featureLogin = (...args) => {
      throw new Error('bad call ' + args)
    }`)
    await phone.fill('#username', 'ada')
    await phone.fill('#password', 'welcome')
    const alert = nextAlert(phone)
    await button(phone).tap()
    expect(await alert).toBe('In _login - ERROR: Error')
    await overlay(phone).waitFor({ state: 'hidden' })
  })

  test('keeps the user name only for the same feature', async ({ phone }) => {
    await openLogin(phone)
    const activate = async (feature: string) => {
      await phone.fill('#username', 'ada')
      await phone.fill('#password', 'x')
      await phone.evaluate(`tavo.qv.login.showBusy(); onTAVOMobileActivation(${feature})`)
      const values = [
        phone.locator('#message').textContent(),
        ...['#username', '#password'].map(id => phone.inputValue(id)),
      ]
      return [...(await Promise.all(values)), await overlay(phone).isVisible()]
    }
    expect(await activate("{ id: 'F1', name: 'Stock' }")).toEqual(['Stock', '', '', false])
    expect(await activate("{ id: 'F1' }")).toEqual(['Stock', 'ada', '', false])
    expect(await activate('')).toEqual(['Welcome', '', '', false])
  })

  test('the button looks pressed while the finger is on it', async ({ phone }) => {
    await openLogin(phone)
    const finger = await createFinger(phone)
    const middle = await middleOf(button(phone))
    const looksPressedAfter = async (touch: Promise<unknown>) => {
      await touch
      return button(phone).evaluate(element => element.classList.contains('zov-commandButton-pressed'))
    }
    expect(await looksPressedAfter(finger.press(middle))).toBe(true)
    expect(await looksPressedAfter(finger.move({ x: middle.x, y: middle.y - 80 }))).toBe(false)
    expect(await looksPressedAfter(finger.move(middle))).toBe(true)
    const alert = nextAlert(phone)
    expect(await looksPressedAfter(finger.lift())).toBe(false)
    await alert
  })
})
