/*
 * Offers to reopen a deleted account and sends the request when the user presses the button. A
 * success first closes the dialog through `handleCancel` and then runs `onSuccess`, which by
 * default shows a toast and has the host reload the pages. After a failure the dialog stays open
 * with a message, so the user can try again.
 */
import { Button, Modal } from 'antd'
import { useEffect } from 'react'
import { recover } from './deletion/deletionApi'
import { ProductLogo } from '../shell/ui/marks/ProductLogo'
import { tell } from '../shell/host'
import { popups } from '../shell/popups'
import { tellFailure } from '../shell/tellFailure'
import css from './BackModal.module.css'
import { useRequest } from './useRequest'

const TOAST_SECONDS = 1
const NOTICE_MS = 50
const REOPEN_PAUSE_MS = 1_000

/**
 * The last argument runs when the toast closes. The reload is thus asked for after about 1 s, and
 * the notice about the avatar follows 50 ms later.
 */
function announceReopening(): void {
  popups.message.success('重新开通成功', TOAST_SECONDS, () => {
    tell('session:reload-pages')
    setTimeout(() => tell('session:avatar-changed'), NOTICE_MS)
  })
}

interface Props {
  isBackModalShow: boolean
  handleCancel: () => void
  /** In place of loading every page again. */
  onSuccess?: () => void
}

/** Welcomes the user of a deleted account back and offers to reopen it. */
export function BackModal({ isBackModalShow, handleCancel, onSuccess = announceReopening }: Props) {
  const { loading, request, forget } = useRequest(recover, {
    manual: true,
    throttleWait: REOPEN_PAUSE_MS,
    onSuccess: () => {
      handleCancel()
      onSuccess()
    },
    onFail: (error) => {
      console.error('The account was not reopened:', error)
      tellFailure(error, '重新开通失败，请稍后重试')
    },
  })
  // The owner decides whether the dialog shows, so this effect covers every way of closing it. A
  // request made before then is forgotten and can't act on a dialog that has gone.
  useEffect(() => {
    if (!isBackModalShow) forget()
  }, [isBackModalShow, forget])

  return (
    <Modal
      open={isBackModalShow}
      onCancel={handleCancel}
      footer={null}
      centered
      width={317}
      closable={{ 'aria-label': '关闭' }}
      mask={{ closable: false }}
      title={<span className="visually-hidden">欢迎回来</span>}
    >
      <div className={css.greeting}>
        <span className={css.picture} aria-hidden="true">
          <ProductLogo width={48} height={56} />
        </span>
        <h2>欢迎回来</h2>
        <p>
          您的Ondrel账号已经注销
          <br />
          请问是否重新开通
        </p>
        <Button autoFocus type="primary" block loading={loading} onClick={() => request()}>
          立即开通
        </Button>
      </div>
    </Modal>
  )
}
