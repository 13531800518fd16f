/*
 * Shows the consent checkbox with links to four documents in its label. Whether it is ticked is
 * the parent's state, and a click merely reports the new value.
 */
import { Checkbox } from 'antd'
import { configuration } from '../../shell/configuration'
import { DocumentLink } from '../DocumentLink'
import css from './LoginPage.module.css'

/**
 * Read once when the module loads, so `configuration.documents` must be filled by then.
 */
const { platformAgreement, platformPrivacy, privacyPolicy, userAgreement } = configuration.documents

interface Props {
  isAgreed: boolean
  onChange: (isAgreed: boolean) => void
}

export function Agreement({ isAgreed, onChange }: Props) {
  return (
    <Checkbox className={css.agreement} checked={isAgreed} onChange={(event) => onChange(event.target.checked)}>
      登录即代表已阅读并同意
      <DocumentLink href={platformAgreement}>Brantic开放平台服务协议</DocumentLink>
      &amp;
      <DocumentLink href={platformPrivacy}>隐私政策</DocumentLink>、
      <DocumentLink href={privacyPolicy}>RerovuZuzu隐私政策</DocumentLink>
      &amp;
      <DocumentLink href={userAgreement}>用户协议</DocumentLink>
    </Checkbox>
  )
}
