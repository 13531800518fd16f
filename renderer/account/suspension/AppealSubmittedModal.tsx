/*
 * Confirms that an appeal was filed and promises a result within two working days. It keeps no
 * state: the close icon, Escape and the button all call `onCancel`, a click on the mask does
 * nothing, and the caller decides when it is hidden.
 */
import { CheckCircleFilled } from '@ant-design/icons'
import { Button, Modal } from 'antd'
import css from '../dialogs.module.css'

interface Props {
  visible: boolean
  onCancel: () => void
}

export function AppealSubmittedModal({ visible, onCancel }: Props) {
  return (
    <Modal
      open={visible}
      title={
        <span className={css.success}>
          <CheckCircleFilled aria-hidden="true" />
          您的申诉已提交
        </span>
      }
      width={400}
      centered
      closable={{ 'aria-label': '关闭' }}
      mask={{ closable: false }}
      footer={null}
      onCancel={onCancel}
    >
      <p className={css.promise}>将在2个工作日返回申诉结果</p>
      <div className={css.buttons}>
        <Button autoFocus type="primary" onClick={onCancel}>
          确定
        </Button>
      </div>
    </Modal>
  )
}
