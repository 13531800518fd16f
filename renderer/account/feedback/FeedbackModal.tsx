/*
 * Collects a text and some files and sends them as one piece of feedback. The files upload through
 * a queue that lives as long as this component, so submitting sends just the addresses the queue
 * has stored. A successful submission closes the dialog, and the form is emptied once it has
 * closed; a failed one leaves everything in place for another try.
 */
import { Input, Modal } from 'antd'
import { useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { headerFeedBackNoLogin, headerFeedBackUpload } from '../../shell/api'
import { popups } from '../../shell/popups'
import { isSignedIn } from '../../shell/state/signedIn'
import { tellFailure } from '../../shell/tellFailure'
import { useHold } from '../../shell/useHold'
import { againstSlips } from '../../shell/ui/floating/againstSlips'
import { intoObjectStore, UploadQueue } from '../../uploads'
import { FeedbackFiles, feedbackRules } from './FeedbackFiles'

const placeholder = [
  '优势：响应速度快，日常问答、基础信息查询便捷。',
  '不足：上下文衔接偶有断层，专业领域（如法律、医疗）回答准确性待提升。',
  '建议：优化对话记忆功能，补充专业知识库并标注信息参考来源。',
].join('\n')

interface FeedbackModalProps {
  visible: boolean
  onClose: () => void
}

/** Takes the user's opinion of the product. */
export function FeedbackModal({ visible, onClose }: FeedbackModalProps) {
  const [feedback, setFeedback] = useState('')
  const [submitting, setSubmitting] = useState(false)

  // The initializer function makes one queue per mount; a plain `new` here would build another at
  // each render.
  const [queue] = useState(() => new UploadQueue({ rules: feedbackRules, store: intoObjectStore }))
  // Covers unmounting while the dialog is open, when `afterClose` may not run.
  useEffect(() => () => queue.clear(), [queue])

  const hasFiles = useStore(queue.files, (files) => files.length > 0)
  // Spaces alone count as empty, but a single file is enough without any text.
  const isEmpty = !feedback.trim() && !hasFiles
  useHold(visible && !isEmpty)

  const submit = async (): Promise<void> => {
    // Stands before `setSubmitting`, so this early return leaves the form usable.
    if (queue.isUploading) return void popups.message.info('正在上传文件，请稍后再试')
    setSubmitting(true)
    try {
      const body = {
        preset_title: 'BranticOndrel大模型-意见反馈',
        preset_detail: feedback.trim(),
        urlList: queue.stored,
      }
      // Asked at submission, since the sign-in state decides which endpoint takes the same body.
      await ((await isSignedIn()) ? headerFeedBackUpload(body) : headerFeedBackNoLogin(body))
      onClose()
      void popups.message.success('您的反馈将使我们不断进步~')
    } catch (error) {
      tellFailure(error, '反馈失败，请稍后重试！')
    } finally {
      setSubmitting(false)
    }
  }
  return (
    <Modal
      open={visible}
      title="意见反馈"
      width={520}
      centered
      closable={{ 'aria-label': '关闭' }}
      okText={submitting ? '提交中...' : '提交'}
      cancelText="取消"
      okButtonProps={{ disabled: submitting || isEmpty }}
      cancelButtonProps={{ disabled: submitting }}
      {...againstSlips(!isEmpty)}
      onOk={() => void submit()}
      onCancel={onClose}
      afterClose={() => {
        // The component stays mounted when hidden, so without this the old text would be back at
        // the next opening.
        setFeedback('')
        queue.clear()
      }}
    >
      <Input.TextArea
        aria-label="反馈内容"
        autoFocus
        rows={6}
        maxLength={200}
        showCount
        placeholder={placeholder}
        value={feedback}
        disabled={submitting}
        onChange={({ target }) => setFeedback(target.value)}
      />
      <FeedbackFiles queue={queue} disabled={submitting} />
    </Modal>
  )
}
