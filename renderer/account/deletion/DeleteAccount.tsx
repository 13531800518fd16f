/*
 * Shows the steps of a deletion in one dialog, while `useDeleteAccount` holds the current step and
 * makes the requests. Confirming the first warning runs a check, which leads either to the form
 * for the code or to a second warning. Going on from there leads to the form too, and the form's
 * values go to `handleFinish`.
 */
import { ExclamationCircleFilled } from '@ant-design/icons'
import { Button, Modal } from 'antd'
import type { ReactNode } from 'react'
import type { UserProfile } from '../../../shared/service/account'
import css from '../dialogs.module.css'
import { Status, useDeleteAccount } from './useDeleteAccount'
import { VerifyForm } from './VerifyForm'

interface Props {
  isDeleteAccountShow: boolean
  /**
   * Called when the user backs out, and also by `useDeleteAccount` after a successful deletion. It
   * should therefore do no more than close the dialog.
   */
  handleCancel: () => void
  userInfo: Pick<UserProfile, 'account'>
}

/** Leads through the deletion of the signed-in account. */
export function DeleteAccount({ isDeleteAccountShow, handleCancel, userInfo }: Props) {
  // The hook needs to know whether the dialog is open: opening puts it back to the first warning,
  // and closing drops a submission that still waits.
  const deletion = useDeleteAccount({ isDeleteAccountShow, handleCancel })
  const { status, confirm, confirmLoading, keepDeleteAccount, jumpToCreatebot } = deletion

  // In both warnings the focus starts on the button that doesn't go on with the deletion, so a
  // hasty Enter confirms nothing. `destroyOnHidden` throws away the form with the typed code.
  // Opening the agent page leaves the step as it is, so the user can come back and continue.
  return (
    <Modal
      open={isDeleteAccountShow}
      title={status === Status.VERIFY_MODAL ? '请先验证身份' : '注销账户'}
      width={426}
      centered
      closable={{ 'aria-label': '关闭' }}
      // Escape in the captcha is meant for the captcha
      keyboard={status !== Status.VERIFY_MODAL}
      mask={{ closable: false }}
      footer={null}
      destroyOnHidden
      onCancel={handleCancel}
    >
      {status === Status.CONFIRM_MODAL && (
        <>
          <Warning>您帐户下全部未上架内容将全部清除，请谨慎操作</Warning>
          <p className={css.note}>
            若您注销账户，发布的智能体、友伴仍会在平台上展示。如需清空智能体、友伴，请在注销账户前自行删除。
          </p>
          <div className={css.buttons}>
            <Button autoFocus onClick={handleCancel}>
              取消
            </Button>
            <Button type="primary" loading={confirmLoading} onClick={() => confirm()}>
              确认
            </Button>
          </div>
        </>
      )}
      {status === Status.KEEP_MODAL && (
        <>
          <Warning>账号注销后您的智能体API tokens在用尽后将不能继续调用，请问确认注销吗？</Warning>
          <div className={css.buttons}>
            <Button autoFocus onClick={jumpToCreatebot}>
              去查看创建智能体
            </Button>
            <Button type="primary" onClick={keepDeleteAccount}>
              继续注销
            </Button>
          </div>
        </>
      )}
      {status === Status.VERIFY_MODAL && (
        <VerifyForm
          account={userInfo.account}
          isBusy={deletion.verifyLoading}
          onCancel={handleCancel}
          onFinish={deletion.handleFinish}
        />
      )}
    </Modal>
  )
}

/**
 * The icon is hidden from screen readers, so the text has to carry the whole warning.
 */
function Warning({ children }: { children: ReactNode }) {
  return (
    <p className={css.warning}>
      <ExclamationCircleFilled aria-hidden="true" />
      <span>{children}</span>
    </p>
  )
}
