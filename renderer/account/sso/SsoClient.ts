/*
 * Talks to the sign-on site for logins, registrations, passwords and verification codes.
 * Operations fill in defaults and send through `ssoTransport`, whose promise `report` turns into
 * callbacks; those that send a code pass through `withCaptcha` first. After a login the identity
 * goes into the page's own cookies, then the browser leaves for the site to set its cookies there,
 * unless the caller took over that last step. The base address and the language are also written
 * to `ssoState`, which all clients of the page share, so the client that set them last decides for
 * all.
 */
import { encode } from 'js-base64'
import type { CaptchaWidget } from '../../../shared/service/outsideScripts'
import { config } from '../../shell/environment'
import { encodeCaptcha } from '../captcha/encodeCaptcha'
import { loadCaptcha } from '../captcha/loadCaptcha'
import { mergeQuery, readSsoCookie } from './addresses'
import {
  ssoFailure,
  ssoState,
  ssoTransport,
  type SsoEnvelope,
  type SsoFields,
  type SsoLanguage,
  type SsoRequestName,
} from './ssoTransport'

/** Gets an `SsoEnvelope`, or whatever else the request ended with. */
type Callback = (answer: unknown) => void
/**
 * `setCookies` leaves the page for the site. Whoever passes this callback must call it, or the
 * site's cookies stay unset.
 */
type LoginCallback = (answer: SsoEnvelope, setCookies: () => void) => void

interface Origin {
  ssoOrigin?: string
  language?: SsoLanguage
  passportOrigin?: string
}
interface Identity {
  ssoSessionId: string
  account_id: string
}

/**
 * An empty value makes `mergeQuery` drop the name, so `?token=x&b=1` becomes `?b=1`.
 */
const IDENTITY = { token: '', account_id: '', accountId: '', ssoSessionId: '' }
const FOREVER = 'Fri, 31 Dec 9999 23:59:59 GMT'
const withSlash = (origin: string): string => (origin.endsWith('/') ? origin : `${origin}/`)
/**
 * `mergeQuery` encodes nothing, and Base64 text holds no `&` or `#` that could cut the return
 * address short.
 */
const thisPage = (): string => encode(window.location.href)

/**
 * The page's client of the sign-on site, which keeps the identity for the maker's other sites. The application itself
 * uses `setOrigin`, `logout` and `setSSOCookie`. Options that an operation doesn't name travel along unchanged.
 */
export class SsoClient {
  private url = ''
  /** Solved or not, a widget serves until the language changes. */
  private captchaObj?: CaptchaWidget
  private language: SsoLanguage
  private loginSuccessCallback?: LoginCallback
  /**
   * The widget's handlers are attached once but look these two fields up when an event comes, so a
   * reused widget serves the latest request rather than the one it was made for.
   */
  private onCaptchaSolved: () => void = () => {}
  private onCaptchaBroken: () => void = () => {}

  constructor({ ssoOrigin = config.AUTH_SITE, language = 'zh' }: Origin = {}) {
    this.language = language
    // Written directly, since `setLanguage` returns early when the language equals the field and
    // would leave another client's choice in the shared state.
    ssoState.language = language
    this.setOrigin({ ssoOrigin })
    this.init()
  }

  /** Takes an identity that came with the address out of sight and out of the history. */
  init(): void {
    const { href } = window.location
    const cleaned = mergeQuery(IDENTITY, href)
    // `replaceState` swaps the current history entry without loading the page, and the entry's
    // existing state is passed on.
    if (cleaned !== href) window.history.replaceState(window.history.state, '', cleaned)
  }

  /**
   * A part that is missing stays as it was. The base comes out the same whether or not the origin
   * ends with a slash.
   */
  setOrigin({ ssoOrigin, language }: Origin): void {
    if (ssoOrigin) {
      this.url = `${withSlash(ssoOrigin)}SSOService`
      ssoState.base = this.url
    }
    if (language) this.setLanguage(language)
  }

  setLanguage(language: SsoLanguage): void {
    if (language === this.language) return
    this.language = language
    // The language is fixed when a widget is made, so the old one is dropped and the next captcha
    // fetches another.
    this.captchaObj = undefined
    ssoState.language = language
  }

  /**
   * A missing cookie reads as undefined, and the transport leaves such fields out of the query.
   */
  getUserInfo(callback: Callback): void {
    const [ssoSessionId, account_id] = [readSsoCookie('ssoSessionId'), readSsoCookie('account_id')]
    report(ssoTransport('getUserInfo', { ssoSessionId, account_id }), callback)
  }

  /**
   * Asks first whether this account needs a captcha, then sends the login with or without a proof.
   * `jump` isn't sent here; it is kept as the return address for `completeLogin`.
   */
  login(
    { accountName, accountPwd, isAct = false, jump = thisPage(), ...others }: SsoFields,
    onError: Callback,
    onSuccess?: LoginCallback,
  ): void {
    this.loginSuccessCallback = onSuccess
    const send = (fields: SsoFields): void =>
      report(
        ssoTransport('login', { ...fields, accountPwd, isAct, ...others }),
        (answer) => this.completeLogin(answer, jump),
        onError,
      )
    ssoTransport('ifCaptcha', { accountName })
      .then(({ data }) => {
        // Only an exact `false` skips the captcha; any other data, or none, brings up the widget.
        // Without a captcha the name is percent-encoded here and once more by the transport, with
        // one only by the transport.
        if (data === false) send({ accountName: encodeURIComponent(String(accountName)) })
        else this.withCaptcha((proof) => send({ ...proof, accountName }), onError)
      })
      .catch((error: unknown) => console.error('The sign-on site did not tell whether a captcha is needed:', error))
  }

  mobileLogin(
    { countryCode = '86', jump = thisPage(), isAct = false, registerFrom = '', ...others }: SsoFields,
    onError: Callback,
    onSuccess?: LoginCallback,
  ): void {
    this.loginSuccessCallback = onSuccess
    report(
      ssoTransport('mobileLogin', { countryCode, jump, isAct, registerFrom, ...others }),
      (answer) => this.completeLogin(answer, jump),
      onError,
    )
  }

  getMobileCode(options: SsoFields, callback: Callback): void {
    this.sendCode('getMobileCode', options, callback)
  }
  getForgetMobileCode(options: SsoFields, callback: Callback): void {
    this.sendCode('getForgetMobileCode', options, callback)
  }
  getForgetEmailCode(options: SsoFields, callback: Callback): void {
    this.sendCode('getForgetEmailCode', options, callback)
  }
  getRegisterEmailCode(options: SsoFields, callback: Callback): void {
    this.sendCode('getRegisterEmailCode', { countryCode: 'CN', ...options }, callback)
  }

  /** Only for a number that may still register. */
  getRegisterMobileCode({ countryCode = '86', mobile, ...others }: SsoFields, callback: Callback): void {
    this.withCaptcha((proof) => {
      // A refused number rejects the chain before the second request, so no code is sent and
      // `callback` gets the refusal.
      const sent = ssoTransport('checkPhone', { countryCode, mobile, ...others }).then(() =>
        ssoTransport('getMobileCode', { ...proof, countryCode, mobile }),
      )
      report(sent, callback)
    }, callback)
  }

  registerByMobile(options: SsoFields, onError: Callback, onSuccess?: Callback): void {
    this.register('registerByMobile', options, onError, onSuccess)
  }
  registerByEmail(options: SsoFields, onError: Callback, onSuccess?: Callback): void {
    this.register('registerByEmail', options, onError, onSuccess)
  }

  /** Sets a new password with a code that was sent to phone or e-mail. */
  forget({ countryCode = '86', ...others }: SsoFields, callback: Callback): void {
    report(ssoTransport('forget', { countryCode, ...others }), callback)
  }

  loginpwd(options: SsoFields, onError: Callback, onSuccess: Callback): void {
    // Success hands over the bare `data`, a failure whatever the transport rejected with.
    report(ssoTransport('loginpwd', options), ({ data }) => onSuccess(data), onError)
  }

  /** Calls back only when the site has signed the user out. */
  logout(callback: Callback): void {
    report(ssoTransport('logout', { ssoSessionId: readSsoCookie('ssoSessionId') }), callback, (error) =>
      console.error('The sign-on site did not sign out:', error),
    )
  }

  /**
   * Leaves the page for the site, which sets its own cookies and returns.
   * @param url the address to return to, as Base64 text
   */
  setSSOCookie(ssoSessionId: string, account_id: string, url: string): void {
    window.location.href = mergeQuery({ ssoSessionId, account_id, url }, `${this.url}/login/setcookies`)
  }

  /**
   * Writes the page's own cookies before anything else, because `setCookies` navigates away.
   * Without a login callback it leaves at once.
   */
  private completeLogin(answer: SsoEnvelope, jump: unknown): void {
    const { ssoSessionId, account_id } = answer.data as Identity
    setLocalCookie('ssoSessionId', ssoSessionId)
    setLocalCookie('account_id', account_id)
    const setCookies = (): void => this.setSSOCookie(ssoSessionId, account_id, String(jump))
    if (this.loginSuccessCallback) this.loginSuccessCallback(answer, setCookies)
    else setCookies()
  }

  /**
   * With `onSuccess` the caller gets `data` and the page stays; without it the new identity goes
   * straight to the site. Unlike `completeLogin`, this writes no cookies on the page itself.
   */
  private register(
    name: SsoRequestName,
    { countryCode = '86', jump = thisPage(), registerFrom = '', ...others }: SsoFields,
    onError: Callback,
    onSuccess?: Callback,
  ): void {
    const finish = ({ data }: SsoEnvelope): void => {
      if (onSuccess) return onSuccess(data)
      const { ssoSessionId, account_id } = data as Identity
      this.setSSOCookie(ssoSessionId, account_id, String(jump))
    }
    report(ssoTransport(name, { countryCode, registerFrom, ...others }), finish, onError)
  }

  /**
   * The one callback gets the answer, a failed request and a broken widget alike.
   */
  private sendCode(name: SsoRequestName, { countryCode = '86', ...others }: SsoFields, callback: Callback): void {
    this.withCaptcha((proof) => report(ssoTransport(name, { ...proof, countryCode, ...others }), callback), callback)
  }

  /** Lets the user prove to be human, then hands over the proof as requests carry it. */
  private withCaptcha(send: (proof: SsoFields) => void, onError: Callback): void {
    // Both handlers are replaced before the widget starts, since it may report from then on.
    this.onCaptchaSolved = () => {
      const result = this.captchaObj?.getValidate()
      if (result) send({ ...encodeCaptcha(result) })
    }
    this.onCaptchaBroken = () => onError(ssoFailure('验证组件初始化失败'))
    // A new widget calls `verify` itself once it is ready, so only an existing one is started
    // here.
    if (this.captchaObj) this.captchaObj.verify()
    else this.fetchCaptcha().catch((error: unknown) => console.error('No captcha could be made:', error))
  }

  private async fetchCaptcha(): Promise<void> {
    // Neither the challenge nor the widget's factory needs the other, so they load side by side.
    const [{ data }, createWidget] = await Promise.all([ssoTransport('geeCaptcha'), loadCaptcha()])
    const { gt, challenge, success } = data as { gt: string; challenge: string; success: unknown }
    const options = { gt, challenge, offline: !success, new_captcha: true, lang: this.language }
    // In `bind` mode the widget shows no button of its own, so `verify` has to open it.
    createWidget({ ...options, product: 'bind' }, (widget) => {
      this.captchaObj = widget
      widget
        .onReady(() => widget.verify())
        .onSuccess(() => this.onCaptchaSolved())
        .onError(() => this.onCaptchaBroken())
    })
  }
}

/** Without `onError`, one callback gets answers and failures. */
function report(sent: Promise<SsoEnvelope>, onSuccess: (answer: SsoEnvelope) => void, onError?: Callback): void {
  // With both handlers in one `then`, an error thrown inside `onSuccess` isn't passed to
  // `onError`, so one request never calls back twice.
  sent.then(onSuccess, onError ?? (onSuccess as Callback))
}

/**
 * The value is written unencoded, which fits `readSsoCookie`, as that returns the text as it
 * stands. `path=/` makes the cookie readable from every path.
 */
function setLocalCookie(name: string, value: string): void {
  document.cookie = `${name}=${value}; expires=${FOREVER}; path=/`
}
