/*
 * Keeps one captcha widget from its arrival until it is solved or fails. While it is held,
 * `gtVerify` shows it again; otherwise a new one is made through `useInitGt`.
 */
import { useEffect, useRef } from 'react'
import type { EncodedCaptchaResult } from '../../../shared/service/account'
import type { CaptchaWidget } from '../../../shared/service/outsideScripts'
import { encodeCaptcha } from './encodeCaptcha'
import { useInitGt } from './initGt'

interface Options {
  onSuccess?: (result: EncodedCaptchaResult) => void
  onError?: () => void
}

/** Shows a captcha on `gtVerify`. One that was closed unsolved shows up again with the same challenge. */
export function useGt(options: Options = {}) {
  const captchaRef = useRef<CaptchaWidget>(undefined)
  const initGt = useInitGt()
  // A widget gets its handlers once but may outlast many renders. Through this ref they call the
  // options of the latest render, not those of the click that made the widget.
  const latest = useRef(options)
  useEffect(() => {
    latest.current = options
  })
  useEffect(() => () => captchaRef.current?.destroy(), [])

  const gtVerify = (): void => {
    if (captchaRef.current) return captchaRef.current.verify()
    initGt((widget) => {
      captchaRef.current = widget
      // A late event from an older widget must not drop a newer one.
      const forget = (): void => {
        if (captchaRef.current === widget) captchaRef.current = undefined
      }
      widget
        .onReady(() => widget.verify())
        .onSuccess(() => {
          // Forgotten before the result is handed on, so the next click asks for a fresh
          // challenge.
          forget()
          const result = widget.getValidate()
          if (result) latest.current.onSuccess?.(encodeCaptcha(result))
        })
        .onError(() => {
          forget()
          latest.current.onError?.()
        })
    })
  }
  return { captchaRef, gtVerify }
}
