import { useEffect, useRef } from 'react'
import type { CaptchaWidget } from '../../../shared/service/outsideScripts'
import { getCaptcha } from '../signIn/signInApi'
import { loadCaptcha } from './loadCaptcha'

async function create(onWidget: (widget: CaptchaWidget) => void): Promise<void> {
  const [parameters, createWidget] = await Promise.all([getCaptcha(), loadCaptcha()])
  if (!parameters) throw new Error('No captcha was offered')
  const { gt, challenge, success, new_captcha } = parameters
  createWidget({ gt, challenge, new_captcha, offline: !success, product: 'bind', width: '300px' }, onWidget)
}

/** Makes a widget for a fresh challenge. Its handlers must be set in the turn that receives it. */
function initGt(onWidget: (widget: CaptchaWidget) => void, onFailure?: (error: unknown) => void): void {
  create(onWidget).catch((error: unknown) => {
    console.warn('No captcha could be made:', error)
    onFailure?.(error)
  })
}

/** The same for a component: a widget that comes after it has gone doesn't show up. */
export function useInitGt(): typeof initGt {
  const isLeft = useRef(false)
  useEffect(() => {
    isLeft.current = false
    return () => void (isLeft.current = true)
  }, [])
  return (onWidget, onFailure) => initGt((widget) => (isLeft.current ? widget.destroy() : onWidget(widget)), onFailure)
}
