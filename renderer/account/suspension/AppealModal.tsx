/*
 * Collects the reason of an appeal in one dialog, files it and then confirms it in a second one.
 * The form reports every change upwards, so the dialog knows whether text would be lost; while
 * there is some, Escape doesn't close it. Success closes the first dialog, opens the confirmation
 * and has the caller fetch the status again. A failure leaves the text in place and shows an
 * alert.
 */
import { Alert, Button, Form, Input, Modal } from 'antd'
import { useState } from 'react'
import { failureText } from '../../shell/api'
import { useHold } from '../../shell/useHold'
import { submitAppeal } from './appealApi'
import { useRequest } from '../useRequest'
import { AppealSubmittedModal } from './AppealSubmittedModal'
import css from '../dialogs.module.css'

/**
 * Shared by the form rule, its message and the counter, so that the three agree.
 */
const MOST_CHARACTERS = 200

interface Props {
  visible: boolean
  onCancel: () => void
  fetchUserStatus: () => void
}

/** Takes the reason of an appeal and tells when it has been filed. */
export function AppealModal({ visible, onCancel, fetchUserStatus }: Props) {
  // Kept outside the form, whose dialog destroys its content when hidden, so the confirmation can
  // outlive it.
  const [isFiled, setFiled] = useState(false)
  const [hasReason, setHasReason] = useState(false)
  useHold(visible && hasReason)

  const handleFiled = (): void => {
    onCancel()
    setFiled(true)
    fetchUserStatus()
  }
  return (
    <>
      <Modal
        open={visible}
        title="申诉理由"
        width={480}
        centered
        closable={{ 'aria-label': '关闭' }}
        keyboard={!hasReason}
        mask={{ closable: false }}
        footer={null}
        destroyOnHidden
        onCancel={onCancel}
        afterClose={() => setHasReason(false)}
      >
        <AppealForm onWrite={(reason) => setHasReason(reason !== '')} onCancel={onCancel} onFiled={handleFiled} />
      </Modal>
      <AppealSubmittedModal visible={isFiled} onCancel={() => setFiled(false)} />
    </>
  )
}

interface AppealFormProps {
  onWrite: (reason: string) => void
  onCancel: () => void
  onFiled: () => void
}

/**
 * Owns the typed text, which goes when the dialog is hidden. A reopened dialog starts with an
 * empty field, and `afterClose` resets `hasReason` to match.
 */
function AppealForm({ onWrite, onCancel, onFiled }: AppealFormProps) {
  const { loading, error, request } = useRequest(
    ({ userFeedback }: { userFeedback: string }) => submitAppeal(userFeedback),
    {
      manual: true,
      onSuccess: onFiled,
      onFail: (failure) => console.error('updateFeedback err======>', failure),
    },
  )
  // Hidden while another attempt runs, so an old error doesn't stand beside the loading button.
  const failure = !loading && error ? failureText(error, '申诉没有提交成功，请重试') : undefined

  return (
    <Form validateTrigger="onSubmit" onFinish={request}>
      <Form.Item
        className={css.counted}
        name="userFeedback"
        rules={[
          { required: true, whitespace: true, message: '申诉理由不能为空' },
          { max: MOST_CHARACTERS, message: `最多输入${MOST_CHARACTERS}字` },
        ]}
      >
        <Input.TextArea
          autoFocus
          aria-label="申诉理由"
          placeholder="请输入您的申诉理由"
          autoSize={{ minRows: 4, maxRows: 6 }}
          count={{ show: true, max: MOST_CHARACTERS }}
          onChange={({ target }) => onWrite(target.value)}
        />
      </Form.Item>
      {failure && <Alert type="error" showIcon className={css.failure} title={failure} />}
      <div className={css.buttons}>
        <Button onClick={onCancel}>取消</Button>
        <Button type="primary" htmlType="submit" loading={loading}>
          确定
        </Button>
      </div>
    </Form>
  )
}
