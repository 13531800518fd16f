/*
 * Couples a button to a captcha and a countdown. A click starts the captcha through `useGt`, and a
 * solved one goes to `send`. When that gets through without an error, the countdown disables the
 * button and its label shows the seconds left.
 */
import { Button, type ButtonProps } from 'antd'
import type { EncodedCaptchaResult } from '../../../shared/service/account'
import { popups } from '../../shell/popups'
import { tellFailure } from '../../shell/tellFailure'
import { useCountDown } from './useCountDown'
import { useGt } from './useGt'

interface Props<Sent> extends Omit<ButtonProps, 'onClick' | 'disabled' | 'children'> {
  onSendVerifyCode?: (captcha: EncodedCaptchaResult) => Promise<Sent>
  onSuccess?: (sent: Sent) => void
  onFail?: (error: unknown) => void
}

/** Lets its owner send an SMS code once a captcha is solved, then waits before another one may be asked for. */
export function VerifyCodeButton<Sent>({ onSendVerifyCode, onSuccess, onFail, ...button }: Props<Sent>) {
  const { time, isRunning, start } = useCountDown()

  const send = async (captcha: EncodedCaptchaResult): Promise<void> => {
    if (!onSendVerifyCode) return
    try {
      onSuccess?.(await onSendVerifyCode(captcha))
      popups.message.success('手机验证码已发送')
      start()
    } catch (error) {
      // A failure doesn't start the countdown, so the user may try again at once. The user is told
      // here already; `onFail` is for what the owner wants to do besides.
      console.error(error)
      tellFailure(error, '验证码发送失败，请稍后重试~')
      onFail?.(error)
    }
  }
  const { gtVerify } = useGt({ onSuccess: (captcha) => void send(captcha) })

  // The owner's properties come first, so they can't replace the two that enforce the pause.
  return (
    <Button {...button} disabled={isRunning} onClick={gtVerify}>
      {isRunning ? `${time}秒后重新发送` : '获取验证码'}
    </Button>
  )
}
