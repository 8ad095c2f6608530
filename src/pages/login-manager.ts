import { namespace } from '#base'
import { obfuscate, PATIENCE } from '#el'
import { userText } from '#page'

export interface LoginSettings {
  /** Selector of the login button. */
  loginBtnId: string
  loginBtn_pressedClass: string
  showRememberMe: boolean
}

/** How often the page checks whether the container has had enough time, in milliseconds. */
const ROUND = 1000

/** Reads the user name and the password, and passes them to the container's security service. */
export class LoginManager {
  readonly loginButton: LoginButton
  readonly settings: LoginSettings
  #rememberMe = false
  /** Runs while a login is pending. */
  #patience: ReturnType<typeof setInterval> | undefined

  constructor(settings: LoginSettings) {
    this.settings = settings
    this.loginButton = new LoginButton(this)
  }

  init(): void {
    this.loginButton.init()
    this.updateRememberMe()
    field('username').blur()
  }

  /** Starts a login once the busy overlay has been drawn. Only one runs at a time: too many would lock the account. */
  onLogin(): void {
    if (this.#patience !== undefined) return
    try {
      this.showBusy()
      this.#waitForAnswer()
      setTimeout(() => (namespace('tavo.qv')['login'] as LoginManager)._login(), 5)
    } catch (error) {
      this.hideBusy()
      alertMessage('MSG_ONLOGIN_FAILED', textOf(error))
    }
  }

  /**
   * Lets the login fail if there is no response in time. Only the time during which the page is visible counts: after a
   * login the page still exists, hidden behind the feature that has opened.
   */
  #waitForAnswer(): void {
    let waited = 0
    this.#patience = setInterval(() => {
      if (!document.hidden) waited += ROUND
      if (waited < PATIENCE) return
      this.hideBusy()
      alertMessage('MSG_LOGIN_NOT_ANSWERED')
    }, ROUND)
  }

  /** Sends the login. The overlay stays until the container calls back, to show a feature, a dialog or an error. */
  _login(): void {
    let password = ''
    try {
      const username = this.getUserName()
      password = obfuscate(this.getPassword())
      const { invokeSecurityMethod } = namespace('tavo.qv.api') as { invokeSecurityMethod?: SecurityMethod }
      if (!username || !password) {
        this.hideBusy()
        alertMessage('MSG_USERNAME_PASSWORD_MISSING')
      } else if (invokeSecurityMethod) {
        invokeSecurityMethod('login', username, password, '')
      } else {
        this.hideBusy()
        alertMessage('MSG_LOGINAPI_MISSING')
      }
    } catch (error) {
      this.hideBusy()
      const text = textOf(error)
      const tellsPassword = password && [password, obfuscate(password)].some(secret => text.includes(secret))
      alertMessage('MSG_LOGIN_FAILED', tellsPassword ? 'Error' : text)
    }
  }

  getUserName(): string {
    return field('username').value
  }

  getPassword(): string {
    return field('password').value
  }

  focusUsername(): void {
    field('username').focus()
  }

  focusPassword(): void {
    field('password').focus()
  }

  getRememberMe(): boolean {
    return this.#rememberMe
  }

  setRememberMe(value: boolean): void {
    this.#rememberMe = value
  }

  toggleRememberMe(): void {
    this.#rememberMe = !this.#rememberMe
    this.updateRememberMe()
  }

  showRememberMe(): void {
    this.settings.showRememberMe = true
    this.updateRememberMe()
  }

  hideRememberMe(): void {
    this.settings.showRememberMe = false
    this.updateRememberMe()
  }

  updateRememberMe(): void {
    element('rememberMePanel').classList.toggle('hidden', !this.settings.showRememberMe)
    const box = element('rememberMe')
    box.classList.toggle('on', this.#rememberMe)
    box.classList.toggle('off', !this.#rememberMe)
    box.ariaChecked = String(this.#rememberMe)
  }

  showBusy(): void {
    setBusy(true)
  }

  /** Hides the busy overlay and ends the pending login. */
  hideBusy(): void {
    clearInterval(this.#patience)
    this.#patience = undefined
    setBusy(false)
  }

  /** Dismisses the keyboard. */
  touchStart(): void {
    field('password').blur()
  }

  /** Keeps the page from scrolling. */
  touchMove(event: Event): void {
    event.preventDefault()
  }

  touchEnd(): void {}

  touchCancel(): void {}

  getActiveTouch(event: TouchEvent): Touch | null {
    return event.touches[0] ?? event.changedTouches[0] ?? null
  }

  testHit(target: Element | null, touch: Touch | null): boolean {
    if (!target || !touch) return false
    const { left, right, top, bottom } = target.getBoundingClientRect()
    return touch.clientX > left && touch.clientX < right && touch.clientY > top && touch.clientY < bottom
  }
}

class LoginButton {
  readonly parent: LoginManager

  constructor(parent: LoginManager) {
    this.parent = parent
  }

  init(): void {
    const { parent } = this
    const button = this.#find()
    if (!button) return
    const press = (pressed: boolean) =>
      this.#find()?.classList.toggle(parent.settings.loginBtn_pressedClass, pressed)
    button.addEventListener('touchstart', event => {
      event.preventDefault()
      press(true)
    })
    button.addEventListener('touchmove', event => {
      event.preventDefault()
      press(parent.testHit(button, parent.getActiveTouch(event)))
    })
    button.addEventListener('touchend', event => {
      event.preventDefault()
      parent.onLogin()
      press(false)
    })
    // For mice, keyboards and screen readers. Touches are handled above.
    button.addEventListener('click', () => parent.onLogin())
    onKey(button, ['Enter', ' '], () => parent.onLogin())
    for (const id of ['username', 'password']) onKey(field(id), ['Enter'], () => parent.onLogin())
  }

  #find(): HTMLElement | null {
    const button = document.querySelector<HTMLElement>(this.parent.settings.loginBtnId)
    if (!button) alertMessage('MSG_LOGINBUTTON_MISSING')
    return button
  }
}

type SecurityMethod = (command: string, username: string, password: string, tenant: string) => void

function onKey(target: HTMLElement, keys: string[], act: () => void): void {
  target.addEventListener('keydown', event => {
    // In some languages, Enter also confirms what the user is composing.
    if (!keys.includes(event.key) || event.isComposing) return
    event.preventDefault()
    // A key that is held down repeats the event.
    if (!event.repeat) act()
  })
}

export function element(id: string): HTMLElement {
  return document.getElementById(id)!
}

export function field(id: string): HTMLInputElement {
  return element(id) as HTMLInputElement
}

function setBusy(isBusy: boolean): void {
  const { classList } = element('zov-loading')
  classList.toggle('showing', isBusy)
  classList.toggle('hidden', !isBusy)
}

export function alertMessage(...message: Parameters<typeof userText>): void {
  alert(userText(...message))
}

export function textOf(error: unknown): string {
  return error instanceof Error ? error.message : String(error)
}
