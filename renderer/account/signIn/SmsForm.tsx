/*
 * Signs in with a phone number and a code sent by SMS. Sending checks the number, solves a
 * captcha, requests the code and then starts a countdown that blocks another request. Signing in
 * is a separate path that needs the consent but no captcha. Focus follows the progress, so the
 * whole form works from the keyboard.
 */
import { Button, Input, type InputRef } from 'antd'
import { type SubmitEvent, useEffect, useRef, useState } from 'react'
import { getVerifyCode, phoneLogin } from './signInApi'
import { popups } from '../../shell/popups'
import { useCountDown } from '../captcha/useCountDown'
import type { FormProps } from './LoginPage'
import css from './LoginPage.module.css'
import { CODE_LENGTH, codeDigits, isMobile, phoneNumber } from './rules'
import { useCaptcha } from './useCaptcha'
import { showRefusal, useSignIn } from './useSignIn'

const COUNTRY_CODE = '86'
/** Several quick clicks ask for one code. */
const CLICK_PAUSE_MS = 500

export function SmsForm({ isAgreed, askForAgreement }: FormProps) {
  const [phone, setPhone] = useState('')
  const [code, setCode] = useState('')
  const [isSending, setSending] = useState(false)
  const phoneField = useRef<InputRef>(null)
  const codeField = useRef<InputRef>(null)
  // The timer of a send that is still waiting out the pause.
  const pause = useRef<ReturnType<typeof setTimeout>>(undefined)
  const countdown = useCountDown()
  const captcha = useCaptcha()
  const { isBusy, signIn } = useSignIn('验证码错误')
  // Leaving the form during the pause cancels the send.
  useEffect(() => () => clearTimeout(pause.current), [])

  const sendCode = async (): Promise<void> => {
    // Checked before the captcha, so a mistyped number costs no challenge.
    if (!isMobile(phone)) {
      popups.message.error('手机号格式不正确')
      phoneField.current?.focus()
      return
    }
    const solved = await captcha.solve()
    if (!solved) return
    try {
      await getVerifyCode({ ...solved, mobile: phone, countryCode: COUNTRY_CODE })
      popups.message.success('验证码已发送')
      // Starts after the service has accepted, so a failed request can be repeated without
      // waiting.
      countdown.start()
      codeField.current?.focus()
    } catch (error) {
      showRefusal(error, '验证码发送失败，请稍后重试~')
    }
  }
  const handleSend = (): void => {
    clearTimeout(pause.current)
    // Set from the click on, so the button spins through the pause, the captcha and the request.
    // The `finally` below clears it on each way out, a wrong number included.
    setSending(true)
    // A further call within the pause replaces the timer: calls at 0 and 200 ms give one request,
    // at 700 ms.
    pause.current = setTimeout(() => void sendCode().finally(() => setSending(false)), CLICK_PAUSE_MS)
  }

  /** Without a code there is nothing to submit yet. */
  const handlePhoneEntered = (): void => {
    // With a code typed in, Enter is left to the form's own submit.
    if (code || isSending) return
    // A running countdown means a code is already on its way, so Enter moves on to its field.
    if (countdown.isRunning) codeField.current?.focus()
    else handleSend()
  }

  // The number need only be present here; its format is checked when a code is requested.
  const isComplete = phone !== '' && code.length === CODE_LENGTH
  const handleSubmit = async (event: SubmitEvent): Promise<void> => {
    event.preventDefault()
    if (!isComplete || isBusy) return
    if (!isAgreed) return askForAgreement()
    const isRefused = await signIn(() => phoneLogin({ mobile: phone, verifyCode: code, countryCode: COUNTRY_CODE }))
    // Success and a lost connection both end here. A refused code is of no more use, so it is
    // cleared and its field focused.
    if (!isRefused) return
    setCode('')
    codeField.current?.focus()
  }

  return (
    <form className={css.form} onSubmit={(event) => void handleSubmit(event)}>
      <h2 className={css.method}>验证码登录</h2>
      <Input
        ref={phoneField}
        autoFocus
        size="large"
        type="tel"
        autoComplete="tel-national"
        aria-label="手机号"
        placeholder="请输入手机号"
        prefix={<span className={css.prefix}>+86</span>}
        value={phone}
        onChange={(event) => setPhone(phoneNumber(event.target.value))}
        onPressEnter={handlePhoneEntered}
      />
      <Input
        ref={codeField}
        size="large"
        inputMode="numeric"
        autoComplete="one-time-code"
        aria-label="验证码"
        placeholder="请输入验证码"
        value={code}
        onChange={(event) => setCode(codeDigits(event.target.value))}
        suffix={
          <Button type="text" size="small" loading={isSending} disabled={countdown.isRunning} onClick={handleSend}>
            {countdown.isRunning ? `${countdown.time}秒后重新发送` : '发送验证码'}
          </Button>
        }
      />
      <Button type="primary" size="large" htmlType="submit" block disabled={!isComplete} loading={isBusy}>
        登录
      </Button>
    </form>
  )
}
