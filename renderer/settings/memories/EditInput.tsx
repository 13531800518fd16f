/*
 * Edits the text of one memory in place, for new and existing entries alike. The text lives here
 * until the owner's onConfirm takes it; the owner also decides when the row goes away, because a
 * finished confirm merely frees the save button again.
 */
import { Checkbox, Input } from 'antd'
import { useState, type KeyboardEvent } from 'react'
import { IconButton } from '../../shell/ui/marks/IconButton'
import css from './memories.module.css'

const HINT = '描述你期望模型记住的生成要求、风格偏好，使用“用户”指代自己'

interface EditInputProps {
  defaultValue?: string
  wordLimit?: number
  /** Takes the place of a row that can be ticked. */
  ticked?: boolean
  onConfirm: (text: string) => Promise<void>
  onClose: () => void
  /** Whether there is something to lose. */
  onChanged: (isChanged: boolean) => void
}

/** A row in which a memory is written. It stays until the text has been accepted. */
export function EditInput({
  defaultValue = '',
  wordLimit = 200,
  ticked,
  onConfirm,
  onClose,
  onChanged,
}: EditInputProps) {
  const [text, setText] = useState(defaultValue)
  const [isBusy, setBusy] = useState(false)

  const confirm = async (): Promise<void> => {
    // The disabled button doesn't stop the Enter key, so the guard is needed here as well.
    if (isBusy) return
    setBusy(true)
    try {
      await onConfirm(text)
    } finally {
      setBusy(false)
    }
  }
  const handleKeyDown = (event: KeyboardEvent): void => {
    // While an input method is composing, Enter accepts a candidate and Escape drops it. Neither
    // may save or close the row.
    if (event.nativeEvent.isComposing) return
    if (event.key === 'Escape') {
      event.preventDefault() // the window stays open
      onClose()
    } else if (event.key === 'Enter' && !event.shiftKey && event.target instanceof HTMLTextAreaElement) {
      // Keeps Enter from adding a line break; Shift+Enter still does. The textarea check leaves
      // Enter on the row's buttons to the buttons.
      event.preventDefault()
      void confirm()
    }
  }
  return (
    <li className={css.editor} onKeyDown={handleKeyDown}>
      {ticked && <Checkbox disabled aria-hidden="true" tabIndex={-1} />}
      <Input.TextArea
        autoFocus
        aria-label="记忆内容"
        placeholder={HINT}
        autoSize={{ minRows: 1, maxRows: 6 }}
        maxLength={wordLimit}
        value={text}
        onChange={({ target }) => {
          setText(target.value)
          // Compared with the starting text, so typing a letter and deleting it again reports
          // false.
          onChanged(target.value !== defaultValue)
        }}
      />
      <span className={css.count}>{`${text.length}/${wordLimit}`}</span>
      <IconButton icon="check" label="保存" disabled={isBusy} onClick={() => void confirm()} />
      <IconButton icon="close" label="取消" onClick={onClose} />
    </li>
  )
}
