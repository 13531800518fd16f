import { Modal } from 'antd'
import { useState } from 'react'

interface DeleteConfirmModalProps {
  visible: boolean
  /** What is asked. */
  content: string
  /** What it means; an empty text for nothing more to say. */
  note?: string
  okText?: string
  setVisible: (visible: boolean) => void
  /** Deletes, and closes the dialog once that has succeeded. The dialog is busy meanwhile. */
  onAgree: () => void | Promise<void>
}

/** Long questions end before the cross. */
const styles = { title: { paddingInlineEnd: 32 } }

export function DeleteConfirmModal(props: DeleteConfirmModalProps) {
  const { visible, content, note = '删除后不可恢复', okText = '确认', setVisible, onAgree } = props
  const [isBusy, setBusy] = useState(false)
  const agree = async (): Promise<void> => {
    setBusy(true)
    try {
      await onAgree()
    } finally {
      setBusy(false)
    }
  }
  return (
    <Modal
      open={visible}
      width={426}
      centered
      mask={{ closable: false }}
      title={content}
      styles={styles}
      okText={okText}
      okButtonProps={{ danger: true }}
      cancelText="取消"
      confirmLoading={isBusy}
      onOk={() => void agree()}
      onCancel={() => setVisible(false)}
    >
      {note}
    </Modal>
  )
}
