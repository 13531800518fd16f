/** What the scripts of outside parties (`scripts` of the page configuration) add to a page's `window`. */
export interface OutsideScripts {
  /** Makes a captcha widget and hands it to the callback. */
  initCaptcha?: (options: CaptchaOptions, callback: (widget: CaptchaWidget) => void) => void
  /** Judges the device; the callback gets the token that a question carries. */
  initGeeGuard?: (options: { appId: string }, callback: (result: { data: { gee_token: string } }) => void) => void
}

export interface CaptchaOptions {
  gt: string
  challenge: string
  offline: boolean
  new_captcha: boolean
  /** "bind": nothing on the page until `verify` is called. */
  product: 'bind'
  width?: string
  lang?: string
}

/** The solved challenge, security code not yet encoded. */
export interface CaptchaResult {
  geetest_challenge: string
  geetest_validate: string
  geetest_seccode?: string
}

export interface CaptchaWidget {
  onReady(handler: () => void): CaptchaWidget
  onSuccess(handler: () => void): CaptchaWidget
  onClose(handler: () => void): CaptchaWidget
  onError(handler: () => void): CaptchaWidget
  verify(): void
  getValidate(): CaptchaResult | false
  destroy(): void
}
