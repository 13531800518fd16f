/*
 * Asks for consent in a dialog whose visibility and answer both belong to the parent. Agreeing
 * reports it and closes; declining just closes and leaves the consent as it was. A click on the
 * mask does neither, so the user has to choose.
 */
import { Modal } from 'antd'
import { configuration } from '../../shell/configuration'
import { DocumentLink } from '../DocumentLink'

const { platformAgreement, platformPrivacy, privacyPolicy, userAgreement } = configuration.documents

interface Props {
  visible: boolean
  setVisible: (visible: boolean) => void
  onAgree: () => void
}

/** Asks for the consent that signing in needs; the user then signs in again. */
export function LoginAgreementModal({ visible, setVisible, onAgree }: Props) {
  // Nothing is submitted from here: the parent learns of the consent and the form waits for
  // another submit.
  const handleAgree = (): void => {
    onAgree()
    setVisible(false)
  }
  return (
    <Modal
      open={visible}
      title="使用协议及隐私保护"
      width={426}
      centered
      mask={{ closable: false }}
      okText="同意"
      okButtonProps={{ autoFocus: true }}
      cancelText="不同意"
      onOk={handleAgree}
      onCancel={() => setVisible(false)}
    >
      登录即代表你同意
      <DocumentLink href={platformAgreement}>Brantic开放平台服务协议、</DocumentLink>
      <DocumentLink href={platformPrivacy}>Brantic开放平台隐私政策、</DocumentLink>
      <DocumentLink href={privacyPolicy}>RerovuZuzu隐私政策、</DocumentLink>
      <DocumentLink href={userAgreement}>RerovuZuzu用户协议</DocumentLink>
    </Modal>
  )
}
