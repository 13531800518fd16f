/*
 * Lays out the login page and switches between three ways to sign in. One form is mounted at a
 * time, so what was typed into it is lost on switching, whereas the consent is held here and
 * outlasts the switch. The SMS and password forms receive that consent and a way to ask for it;
 * asking opens the dialog, and agreeing there ticks the same checkbox.
 */
import { LockOutlined, MobileOutlined, QrcodeOutlined } from '@ant-design/icons'
import { Button, Tooltip } from 'antd'
import { type ReactNode, useState } from 'react'
import { ProductLogo } from '../../shell/ui/marks/ProductLogo'
import { Agreement } from './Agreement'
import { LoginAgreementModal } from './LoginAgreementModal'
import css from './LoginPage.module.css'
import { PasswordForm } from './PasswordForm'
import { ProductPreview } from './ProductPreview'
import { QrForm } from './QrForm'
import { SmsForm } from './SmsForm'

type Method = 'account' | 'sms' | 'qr'

/**
 * The order here is the order of the round buttons. The current method is left out: with `sms`
 * open, the buttons are password and QR code.
 */
const methods: { method: Method; label: string; icon: ReactNode }[] = [
  { method: 'account', label: '账号密码登录', icon: <LockOutlined /> },
  { method: 'sms', label: '手机验证码登录', icon: <MobileOutlined /> },
  { method: 'qr', label: '扫码登录', icon: <QrcodeOutlined /> },
]

/**
 * Shared by the forms that submit something. They import it as a type, so the circle between them
 * and this module doesn't exist at run time.
 */
export interface FormProps {
  isAgreed: boolean
  /** Called in place of signing in while the user hasn't agreed. */
  askForAgreement: () => void
}

export function LoginPage() {
  const [current, setCurrent] = useState<Method>('sms')
  const [isAgreed, setAgreed] = useState(false)
  const [isAsking, setAsking] = useState(false)
  // The QR form gets none of this, and the agreement checkbox is hidden beside it.
  const form: FormProps = { isAgreed, askForAgreement: () => setAsking(true) }

  return (
    <main className={css.page}>
      <section className={css.signIn} aria-label="登录Ondrel">
        <div className={css.column}>
          <span className={css.icon}>
            <ProductLogo width={37} height={44} />
          </span>
          <h1>欢迎使用BranticOndrel</h1>
          <p className={css.motto}>懂我的AI助手</p>

          <div className={css.current}>
            {current === 'sms' && <SmsForm {...form} />}
            {current === 'account' && <PasswordForm {...form} />}
            {current === 'qr' ? <QrForm /> : <Agreement isAgreed={isAgreed} onChange={setAgreed} />}
          </div>

          <div className={css.others}>
            <span id="other-methods">其他登录方式</span>
            <div role="group" aria-labelledby="other-methods">
              {methods
                .filter(({ method }) => method !== current)
                .map(({ method, label, icon }) => (
                  <Tooltip key={method} title={label}>
                    <Button shape="circle" aria-label={label} icon={icon} onClick={() => setCurrent(method)} />
                  </Tooltip>
                ))}
            </div>
          </div>
        </div>
      </section>
      <ProductPreview />
      <LoginAgreementModal visible={isAsking} setVisible={setAsking} onAgree={() => setAgreed(true)} />
    </main>
  )
}
