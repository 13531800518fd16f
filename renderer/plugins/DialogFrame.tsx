import { Modal } from 'antd'
import { type DragEvent, type FormEvent, type ReactNode, useEffect, useRef } from 'react'
import { useFocusReturn } from '../shell/ui/floating/useFocusReturn'
import { holdConversation, holdPage } from '../shell/useHold'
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

const keepFile = (event: DragEvent): void => {
  event.preventDefault()
  event.stopPropagation()
}
/** Files that are dropped beside the place for them don't go to the desk below. */
const keepsFiles = { onDragEnter: keepFile, onDragOver: keepFile, onDrop: keepFile }

const holdsText = (form: HTMLFormElement | null): boolean =>
  [...(form?.querySelectorAll('textarea') ?? [])].some(({ value }) => value.trim() !== '')

/** The frame of all dialogs of plugins. Much may be typed in it: only its cross closes it, and the page isn't left unasked. */
export function DialogFrame({ isOpen, onClose, title, width = 560, className, onSubmit, children }: DialogFrameProps) {
  useFocusReturn(isOpen)
  const form = useRef<HTMLFormElement>(null)
  // what it asks may have to begin another conversation
  useEffect(() => (isOpen ? holdConversation : holdPage)(() => holdsText(form.current)), [isOpen])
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
      closable={{ 'aria-label': '关闭' }}
      wrapProps={keepsFiles}
      keyboard={false}
      mask={{ closable: false }}
      wrapClassName={className}
      onCancel={onClose}
    >
      <form ref={form} className={css.form} onSubmit={handleSubmit}>
        {children}
      </form>
    </Modal>
  )
}
