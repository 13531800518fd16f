/*
 * Asks for the reasons behind a rating, as a ready-made choice, free text or both. Confirming
 * checks that something was given, passes it to onSubmit and closes only if that resolves true.
 * While it is being sent the dialog can't be cancelled. Closing happens in two steps: the open
 * state goes false first, and onClosed follows when the modal has disappeared.
 */
import { Input, Modal, Radio } from 'antd'
import { useState } from 'react'
import { popups } from '../../../shell/popups'
import { againstSlips } from '../../../shell/ui/floating/againstSlips'
import { holdConversation, useHold } from '../../../shell/useHold'
import type { FeedbackKind } from './buildFeedbackBody'
import css from './FeedbackDialog.module.css'

/**
 * The reason strings are both the captions and the values handed to onSubmit, so changing a text
 * changes what is submitted.
 */
const texts: Record<FeedbackKind, { title: string; reasons: string[] }> = {
  like: { title: '哪些地方做得好？', reasons: ['内容准确', '有帮助', '表达清晰'] },
  dislike: { title: '哪些地方需要改进？', reasons: ['内容不准确', '回答不完整', '未遵循要求'] },
}

interface FeedbackDialogProps {
  kind: FeedbackKind
  /** Resolves false when the dialog has to stay. */
  onSubmit: (reason: string, feedback: string) => Promise<boolean>
  /**
   * The time to unmount the dialog; doing so earlier would cut off its closing animation.
   */
  onClosed: () => void
}

export function FeedbackDialog({ kind, onSubmit, onClosed }: FeedbackDialogProps) {
  // Starts open and never opens again: each rating needs a newly mounted dialog, which also begins
  // with empty fields.
  const [open, setOpen] = useState(true)
  const [reason, setReason] = useState('')
  const [feedback, setFeedback] = useState('')
  const [submitting, setSubmitting] = useState(false)
  const { title, reasons } = texts[kind]
  // Only typed text holds the conversation: a chosen reason or mere spaces don't, and the hold
  // ends when the dialog closes.
  useHold(open && feedback.trim() !== '', holdConversation)

  const confirm = async (): Promise<void> => {
    // One of the two is enough: a reason without text passes, while three spaces without a reason
    // bring the warning.
    if (!reason && !feedback.trim()) {
      void popups.message.warning('请选择原因或填写反馈')
      return
    }
    setSubmitting(true)
    // The text goes out as typed; trimming serves only the check above.
    const isDone = await onSubmit(reason, feedback)
    setSubmitting(false)
    // On false the dialog stays with reason and text intact, so that it can be submitted again.
    if (isDone) setOpen(false)
  }
  return (
    <Modal
      open={open}
      title={title}
      width={440}
      centered
      okText="提交"
      cancelText="取消"
      confirmLoading={submitting}
      cancelButtonProps={{ disabled: submitting }}
      closable={!submitting}
      {...againstSlips(submitting || feedback !== '')}
      onOk={() => void confirm()}
      onCancel={() => !submitting && setOpen(false)}
      afterClose={onClosed}
    >
      <Radio.Group
        aria-label="原因"
        optionType="button"
        className={css.reasons}
        options={reasons}
        value={reason}
        onChange={({ target }) => setReason(String(target.value))}
      />
      <Input.TextArea
        className={css.more}
        aria-label="补充反馈"
        placeholder="补充说明（选填）"
        maxLength={1000}
        showCount
        autoSize={{ minRows: 3, maxRows: 8 }}
        value={feedback}
        onChange={({ target }) => setFeedback(target.value)}
      />
    </Modal>
  )
}
