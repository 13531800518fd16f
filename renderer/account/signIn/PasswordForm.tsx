/*
 * Signs in with an account and a password behind a captcha. A submit passes the local checks
 * first, then the captcha, and then sends the request with the captcha's result merged in. Two
 * hooks carry the waiting, one for the captcha and one for the request, and the button spins
 * during either.
 */
import { EyeInvisibleOutlined, EyeOutlined } from '@ant-design/icons'
import { Button, Input } from 'antd'
import { type SubmitEvent, useState } from 'react'
import { passwordlogin } from './signInApi'
import { popups } from '../../shell/popups'
import { jumpToForgetPW } from '../passport'
import type { FormProps } from './LoginPage'
import css from './LoginPage.module.css'
import { credentialFault } from './rules'
import { useCaptcha } from './useCaptcha'
import { useSignIn } from './useSignIn'

export function PasswordForm({ isAgreed, askForAgreement }: FormProps) {
  const [account, setAccount] = useState('')
  const [password, setPassword] = useState('')
  // Switches the field between dots and plain text. Its button doesn't submit, since an antd
  // button has type `button` unless told otherwise.
  const [isVisible, setVisible] = useState(false)
  const captcha = useCaptcha()
  const { isBusy, signIn } = useSignIn('账号或密码错误')

  // Nothing is trimmed, so a space counts as filled in.
  const isComplete = account !== '' && password !== ''
  const handleSubmit = async (event: SubmitEvent): Promise<void> => {
    event.preventDefault()
    // Drops a second submit while the captcha or the request of the first is still going.
    if (!isComplete || isBusy || captcha.isRunning) return
    // Consent comes before the rules and the captcha, so the user solves nothing in vain.
    if (!isAgreed) return askForAgreement()
    // Yields the message to show, or nothing when both pass; a password of `12345` stops here for
    // being too short.
    const fault = credentialFault(account, password)
    if (fault) {
      popups.message.error(fault)
      return
    }
    const solved = await captcha.solve()
    // Without a captcha result no request is made. The request goes in as a function, so that it
    // starts inside `signIn`, which handles its outcome.
    if (solved) await signIn(() => passwordlogin({ ...solved, accountName: account, accountPwd: password }))
  }

  return (
    <form className={css.form} onSubmit={(event) => void handleSubmit(event)}>
      <h2 className={css.method}>账号密码登录</h2>
      <Input
        autoFocus
        size="large"
        autoComplete="username"
        aria-label="Ondrel账号"
        placeholder="请输入Ondrel账号"
        value={account}
        onChange={(event) => setAccount(event.target.value)}
      />
      <Input
        size="large"
        type={isVisible ? 'text' : 'password'}
        autoComplete="current-password"
        aria-label="密码"
        placeholder="请输入密码"
        value={password}
        onChange={(event) => setPassword(event.target.value)}
        suffix={
          <Button
            type="text"
            size="small"
            aria-label={isVisible ? '隐藏密码' : '显示密码'}
            icon={isVisible ? <EyeOutlined /> : <EyeInvisibleOutlined />}
            onClick={() => setVisible(!isVisible)}
          />
        }
      />
      <Button
        type="primary"
        size="large"
        htmlType="submit"
        block
        disabled={!isComplete}
        loading={isBusy || captcha.isRunning}
      >
        登录
      </Button>
      <Button type="link" size="small" className={css.forgotten} onClick={jumpToForgetPW}>
        忘记密码？
      </Button>
    </form>
  )
}
