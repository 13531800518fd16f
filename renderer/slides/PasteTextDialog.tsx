/*
 * Modal that collects a text of up to 8000 characters and hands it on untrimmed through
 * handleNext. It doesn't close itself on OK: the caller sets open, so a refused text stays in the
 * field. The text is emptied only after the modal has closed.
 */
import { Input, Modal } from 'antd'
import { useState } from 'react'
import { holdConversation, useHold } from '../shell/useHold'
import { slideTexts as texts } from './texts'

const LONGEST = 8000

interface PasteTextDialogProps {
  open: boolean
  onCancel: () => void
  handleNext: (text: string) => void
}

/** Takes a text in place of a file. */
export function PasteTextDialog({ open, onCancel, handleNext }: PasteTextDialogProps) {
  const [text, setText] = useState('')
  // White space alone doesn't hold the conversation, though a single space already switches off
  // closing by Escape below.
  useHold(open && text.trim() !== '', holdConversation)
  return (
    <Modal
      open={open}
      centered
      width={560}
      title={texts.pasteText}
      okText={texts.btnOk}
      cancelText={texts.btnCancel}
      keyboard={text === ''}
      mask={{ closable: false }}
      afterClose={() => setText('')}
      onCancel={onCancel}
      onOk={() => handleNext(text)}
    >
      <Input.TextArea
        autoFocus
        aria-label={texts.pasteText}
        placeholder={texts.pasteTextTip}
        rows={10}
        // the count hangs below
        style={{ marginBottom: 24, resize: 'none' }}
        maxLength={LONGEST}
        showCount
        value={text}
        onChange={({ target }) => setText(target.value)}
      />
    </Modal>
  )
}
