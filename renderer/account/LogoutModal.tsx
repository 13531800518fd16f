/*
 * Asks before signing out and keeps the confirming button busy until `onLogout` has settled.
 */
import { Modal } from 'antd'
import { useState } from 'react'

interface LogoutModalProps {
  visible: boolean
  onCancel: () => void
  onLogout: () => void | Promise<void>
}

export function LogoutModal({ visible, onCancel, onLogout }: LogoutModalProps) {
  const [busy, setBusy] = useState(false)
  const confirm = async (): Promise<void> => {
    setBusy(true)
    // Awaiting also works for an `onLogout` that returns nothing. The button is freed after a
    // failure too, or the user could not try again.
    try {
      await onLogout()
    } finally {
      setBusy(false)
    }
  }
  return (
    <Modal
      open={visible}
      title="退出登录？"
      width={400}
      centered
      okText="退出登录"
      cancelText="取消"
      okButtonProps={{ autoFocus: true }}
      confirmLoading={busy}
      onOk={() => void confirm()}
      onCancel={onCancel}
    >
      对话和文件会保留在你的账户中，重新登录后即可继续。
    </Modal>
  )
}
