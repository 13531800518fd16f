import { Modal } from 'antd'
import type { FormEvent, ReactNode } from 'react'
import { useFocusReturn } from '../shell/ui/floating/useFocusReturn'
import css from './dialogs.module.css'
import type { PluginDialogProps } from './pluginDialogs'

interface DialogFrameProps extends Pick<PluginDialogProps, 'isOpen' | 'onClose'> {
  title: ReactNode
  width?: number
  className?: string
  /** Its button was pressed. */
  onSubmit: () => void
  children: ReactNode
}

/** The frame of all dialogs of plugins. Only its cross closes it: much may be typed in it. */
export function DialogFrame({ isOpen, onClose, title, width = 560, className, onSubmit, children }: DialogFrameProps) {
  useFocusReturn(isOpen)
  const handleSubmit = (event: FormEvent): void => {
    event.preventDefault()
    onSubmit()
  }
  return (
    <Modal
      open={isOpen}
      centered
      title={title}
      width={width}
      footer={null}
      keyboard={false}
      mask={{ closable: false }}
      wrapClassName={className}
      onCancel={onClose}
    >
      <form className={css.form} onSubmit={handleSubmit}>
        {children}
      </form>
    </Modal>
  )
}
