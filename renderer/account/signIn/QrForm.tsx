/*
 * Shows the login QR code, or a note in its place while there is none to scan. The hook owns the
 * code and its state; this component turns the state into a picture, a note or a refresh button.
 */
import { ReloadOutlined } from '@ant-design/icons'
import { Button } from 'antd'
import { useEffect, useRef } from 'react'
import { loadable } from '../../shell/loadable'
import css from './LoginPage.module.css'
import { useLoginQrcode } from './useLoginQrcode'

/**
 * Keyed by the states other than `shown`. Loading offers no refresh button; the other two do.
 */
const notes = { loading: '加载中...', expired: '二维码已失效', failed: '二维码加载失败' }

export function QrForm() {
  const { code, refreshLoginQrcode } = useLoginQrcode()
  // Its `tabIndex` of -1 lets script focus the heading without adding a tab stop.
  const heading = useRef<HTMLHeadingElement>(null)
  // nothing to fill in here: the heading tells where the user is
  useEffect(() => heading.current?.focus(), [])

  return (
    <div className={css.form}>
      <h2 ref={heading} tabIndex={-1} className={css.method}>
        APP扫码登录
      </h2>
      <div className={css.qrCode}>
        {code.state === 'shown' ? (
          <img src={loadable(code.image)} alt="登录二维码" />
        ) : (
          <>
            <span role="status">{notes[code.state]}</span>
            {code.state !== 'loading' && (
              <Button shape="circle" aria-label="刷新二维码" icon={<ReloadOutlined />} onClick={refreshLoginQrcode} />
            )}
          </>
        )}
      </div>
      <p className={css.qrHint}>
        使用<strong>OndrelAPP</strong>扫码登录
      </p>
    </div>
  )
}
