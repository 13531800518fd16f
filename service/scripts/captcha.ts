/*
 * Gives the page an `initCaptcha` that hands its callback a widget. `verify` shows a dialog with a
 * slider; pulling the slider far enough stores a result and closes the dialog a little later.
 * Every way of closing ends in the dialog's close event, where the stored result decides between
 * success and close. The page therefore sets its handlers first, calls `verify`, and reads
 * `getValidate` once it is told of success.
 */
import type { CaptchaOptions, CaptchaResult, CaptchaWidget, OutsideScripts } from '../../shared/service/outsideScripts'

/**
 * Runs in the page: a slider to pull to its end. It is served as its own source text and therefore uses nothing from
 * outside itself.
 */
export function installCaptcha() {
  const css = `
    dialog { width: 300px; box-sizing: border-box; padding: 20px; border: 0; border-radius: 12px; color: #1f2329;
      background: #fff; font: 14px/1.5 system-ui, "Microsoft YaHei", sans-serif; box-shadow: 0 12px 40px #0004 }
    dialog::backdrop { background: #ffffffb3 }
    dialog[data-dark]::backdrop { background: #141414b3 }
    dialog[data-dark] { color: #e8eaed; background: #2a2c31; color-scheme: dark }
    header { display: flex; justify-content: space-between; align-items: center; font-weight: 600 }
    button { width: 28px; height: 28px; border: 0; border-radius: 6px; color: inherit; background: none; font-size: 18px;
      cursor: pointer }
    button:hover { background: #8883 }
    p { margin: 4px 0 16px; opacity: .7 }
    input { appearance: none; width: 100%; height: 32px; margin: 0; border-radius: 8px; background: #8883; cursor: grab }
    input::-webkit-slider-thumb { appearance: none; width: 48px; height: 32px; border-radius: 8px; background: #3b6ef5 }
    [data-solved] input::-webkit-slider-thumb { background: #2f9e63 }`

  class Widget implements CaptchaWidget {
    /**
     * One handler for each event: setting another replaces the one before.
     */
    private readonly handlers: Record<string, () => void> = {}
    private readonly holder = document.createElement('div')
    /**
     * Stays false until the slider is solved; the close listener and `getValidate` both read it.
     */
    private result: CaptchaResult | false = false

    constructor(private readonly options: CaptchaOptions) {
      // the handlers are set in the turn that receives the widget
      setTimeout(() => this.tell(options.gt === 'broken' ? 'error' : 'ready'))
    }

    /**
     * Arrow functions, so they keep their `this` when the page passes them on. Each returns the
     * widget, so calls can be chained.
     */
    onReady = (handler: () => void) => this.on('ready', handler)
    onSuccess = (handler: () => void) => this.on('success', handler)
    onClose = (handler: () => void) => this.on('close', handler)
    onError = (handler: () => void) => this.on('error', handler)
    getValidate = () => this.result
    destroy = () => this.holder.remove()

    verify = () => {
      // A dialog that is already open stays as it is.
      if (this.holder.isConnected) return
      const english = this.options.lang === 'en'
      // An element takes a shadow root only once, so a second `verify` uses the first root again.
      // The root also keeps the plain selectors of the style, such as `p` and `button`, away from
      // the page.
      const root = this.holder.shadowRoot ?? this.holder.attachShadow({ mode: 'open' })
      root.innerHTML = `<style>${css}</style><dialog aria-labelledby="title"><header><span id="title">${
        english ? 'Are you human?' : '安全验证'
      }</span><button aria-label="${english ? 'Close' : '关闭'}">×</button></header><p role="status">${
        english ? 'Pull the slider to the right end' : '请将滑块拖到最右端'
      }</p><input type="range" min="0" max="100" value="0" autofocus aria-labelledby="title"></dialog>`
      // Has to come before `showModal`, which throws for a dialog outside the document.
      document.body.append(this.holder)
      const [dialog, slider] = [root.querySelector('dialog'), root.querySelector('input')]
      if (!dialog || !slider) return
      dialog.toggleAttribute('data-dark', this.isDark())
      dialog.showModal()
      root.querySelector('button')?.addEventListener('click', () => dialog.close())
      dialog.addEventListener('close', () => {
        // The holder goes first, so that a handler may call `verify` again at once without being
        // stopped by the check for an open dialog.
        this.destroy()
        this.tell(this.result ? 'success' : 'close')
      })
      slider.addEventListener('input', () => {
        // The last stretch is forgiven: 98 of 100 is enough.
        if (slider.valueAsNumber > 97) this.solve(dialog, slider)
      })
      // a slider let go on its way springs back; arrow keys may take their time
      slider.addEventListener('pointerup', () => {
        if (!slider.disabled) slider.value = '0'
      })
    }

    private solve(dialog: HTMLDialogElement, slider: HTMLInputElement) {
      const { challenge } = this.options
      this.result = {
        geetest_challenge: challenge,
        geetest_validate: `${challenge}|solved`,
        geetest_seccode: `${challenge}|code`,
      }
      // No more input follows, so this runs once, and letting go no longer sends the slider back.
      slider.disabled = true
      dialog.dataset.solved = ''
      const status = dialog.querySelector('p')
      if (status) status.textContent = this.options.lang === 'en' ? 'Thank you' : '验证通过'
      // Leaves the thanks in sight for a moment. Closing by hand in the meantime is a success too,
      // as the result is already set.
      setTimeout(() => dialog.close(), 400)
    }

    private isDark(): boolean {
      const { theme } = document.documentElement.dataset
      // A theme named on the root element wins over the system's setting.
      return theme ? theme === 'dark' : matchMedia('(prefers-color-scheme: dark)').matches
    }

    private on(event: string, handler: () => void): this {
      this.handlers[event] = handler
      return this
    }

    private tell(event: string) {
      this.handlers[event]?.()
    }
  }

  const page: OutsideScripts = window as Window & OutsideScripts
  page.initCaptcha = (options, callback) => callback(new Widget(options))
}
