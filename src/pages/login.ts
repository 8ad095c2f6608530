import { namespace, publish } from '#base'
import { getInfoString } from '#el'
import { loadKalderResources } from '#page'
import { alertMessage, element, field, LoginManager, type LoginSettings, textOf } from './login-manager.ts'

const DEFAULTS: LoginSettings = {
  loginBtnId: 'div#loginButton',
  loginBtn_pressedClass: 'zov-commandButton-pressed',
  showRememberMe: false,
}

/** The global object, on which the native container, the page's markup and application scripts find names. */
const page = namespace('window')
let manager: LoginManager

try {
  loadKalderResources('js')
} catch (error) {
  alert(textOf(error))
}

let stage = 'Define LoginManager'
try {
  const settings = namespace('LoginManagerSettings')
  manager = new LoginManager(Object.assign(settings, { ...DEFAULTS, ...settings }))
  stage = 'Define tavo.qv.login'
  publish('tavo.qv', { login: manager })
  stage = 'Define onBodyLoad'
  publish('window', {
    featureId: null, // the feature that the page was last shown for
    onTAVOMobileActivation,
    displayQuorixErrorMessage,
    onTAVOMobileNativeDialogDisplayed,
    errorRegisteringActivationHandler,
    onBodyLoad,
    onDeviceReady,
  })
  addEventListener('load', onBodyLoad)
} catch (error) {
  alertMessage('MSG_ERROR_IN_SCRIPT', stage, textOf(error))
}

function onBodyLoad(): void {
  // The catalogs have been loaded by now.
  for (const shown of document.querySelectorAll<HTMLElement>('[data-text]')) {
    shown.textContent = translate(shown.dataset['text']!, shown.textContent)
  }
  document.addEventListener('deviceready', onDeviceReady)
  addEventListener('pagehide', onPageHide)
  const { body } = document
  body.addEventListener('touchstart', () => manager.touchStart())
  body.addEventListener('touchmove', event => manager.touchMove(event), { passive: false })
  body.addEventListener('touchend', () => manager.touchEnd())
  body.addEventListener('touchcancel', () => manager.touchCancel())
  element('usernameRow').addEventListener('click', () => manager.focusUsername())
  element('passwordRow').addEventListener('click', () => manager.focusPassword())
  element('rememberMePanel').addEventListener('click', () => manager.toggleRememberMe())
}

/** A browser may keep the page as it is when the user leaves it, and show it again when they go back. */
function onPageHide(): void {
  field('password').value = ''
  manager.hideBusy()
}

function onDeviceReady(): void {
  try {
    manager.showBusy()
    manager.init()
    const { registerActivationHandler } = namespace('tavo.qv.Features') as unknown as Features
    registerActivationHandler(onTAVOMobileActivation, errorRegisteringActivationHandler)
    manager.hideBusy()
  } catch (error) {
    manager.hideBusy()
    alertMessage('MSG_ERROR_IN_ONDEVICEREADY', textOf(error))
  }
}

/** Returns a text of the login page. These texts are in the catalog of the core services. */
function translate(key: string, english: string): string {
  return getInfoString('TAVOInfoBundle', key) ?? english
}

/** Called when the page is shown, for a feature or for the application as a whole. */
function onTAVOMobileActivation(feature?: Feature | null): void {
  try {
    const { id, name } = feature ?? { id: null, name: null }
    if (id !== page['featureId']) field('username').value = ''
    page['featureId'] = id
    if (name !== undefined) element('message').textContent = name ?? translate('MSG_LOGIN_WELCOME', 'Welcome')
    field('password').value = ''
    manager.hideBusy()
  } catch (error) {
    manager.hideBusy()
    alertMessage('MSG_TAVOMOBILEACTIVATION_FAILED', textOf(error))
  }
}

function displayQuorixErrorMessage(message: string): void {
  manager.hideBusy()
  alert(message)
}

function onTAVOMobileNativeDialogDisplayed(): void {
  manager.hideBusy()
}

function errorRegisteringActivationHandler(code: unknown): void {
  alertMessage('MSG_REGISTERINGACTIVATIONHANDLER_FAILED', code)
}

interface Feature {
  id: unknown
  name?: string | null
}

interface Features {
  registerActivationHandler(
    activated: (feature?: Feature | null) => void,
    failed: (code: unknown) => void,
  ): void
}
