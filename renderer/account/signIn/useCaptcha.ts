import { useEffect, useRef, useState } from 'react'
import type { EncodedCaptchaResult } from '../../../shared/service/account'
import type { CaptchaResult, CaptchaWidget } from '../../../shared/service/outsideScripts'
import { popups } from '../../shell/popups'
import { tellFailure } from '../../shell/tellFailure'
import { encodeCaptcha } from '../captcha/encodeCaptcha'
import { useInitGt } from '../captcha/initGt'

type Outcome = CaptchaResult | 'closed' | 'unsolved' | 'broken'

/** Asks the user to prove to be human before a protected request. */
export function useCaptcha() {
  const shown = useRef<CaptchaWidget>(undefined)
  const initGt = useInitGt()
  const [isRunning, setRunning] = useState(false)
  useEffect(() => () => shown.current?.destroy(), [])

  const show = (): Promise<Outcome> =>
    new Promise((resolve, reject) => {
      initGt((widget) => {
        shown.current = widget
        const end = (outcome: Outcome): void => {
          widget.destroy()
          shown.current = undefined
          resolve(outcome)
        }
        widget
          .onReady(() => widget.verify())
          .onSuccess(() => end(widget.getValidate() || 'unsolved'))
          .onClose(() => end('closed'))
          .onError(() => end('broken'))
      }, reject)
    })

  /** Resolves nothing when the user gave up or was told what went wrong. */
  const solve = async (): Promise<EncodedCaptchaResult | undefined> => {
    setRunning(true)
    try {
      // a broken widget gets a second chance by itself; after that the user decides
      for (let attempt = 0; attempt < 2; attempt++) {
        const outcome = await show()
        if (typeof outcome === 'object') return encodeCaptcha(outcome)
        if (outcome === 'unsolved') popups.message.error('请完成验证')
        if (outcome !== 'broken') return undefined
      }
      popups.message.error('极验初始化失败')
    } catch (error) {
      tellFailure(error, '极验初始化失败')
    } finally {
      setRunning(false)
    }
    return undefined
  }
  return { isRunning, solve }
}
