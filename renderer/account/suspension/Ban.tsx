/*
 * Draws what the owner of a suspended account sees: the rule that was broken, a link to the
 * agreement, and a section that depends on the state of the appeal. That state comes from
 * `useAppealStatus`, and while it is 'init' a spinner takes the place of the whole page.
 * `fetchUserStatus` is handed on to the modal, and a new answer to it changes the section in
 * place. Registering anew leaves the page altogether, by way of the login.
 */
import { Button, Spin } from 'antd'
import { useState } from 'react'
import { clearUserAuth } from '../../shell/api'
import { configuration } from '../../shell/configuration'
import { ProductLogo } from '../../shell/ui/marks/ProductLogo'
import { DocumentLink } from '../DocumentLink'
import { tologinWithPath } from '../passport'
import { AppealModal } from './AppealModal'
import css from './Ban.module.css'
import { Arrow, Circle } from './pictures'
import { useAppealStatus } from './useAppealStatus'
import { clauseIntroduction, forbiddenContents } from './userAgreementClause'

/** Long enough that a quick answer shows no flash of a spinner. */
const PATIENCE_MS = 500

/**
 * Clears the login first and leaves the page afterwards, because nothing after the jump can be
 * relied on to run.
 */
async function registerAnew(): Promise<void> {
  // A falsy answer is only logged and the way to the login goes on; a rejection would end the
  // function here.
  if (!(await clearUserAuth())) console.error('清除认证信息失败，继续跳转:')
  // no site returns to a page that was loaded from a file, but the host puts that page in the place of the service's desk
  const { origin, protocol } = window.location
  // Otherwise the bare origin goes along, without the path or hash of this page.
  tologinWithPath(protocol === 'file:' ? `${configuration.serviceOrigin}/desk` : origin)
}

/** Tells the owner of a suspended account why, and what can be done about it. */
export function Ban() {
  const { appealStatus, failReason, isShowPage, fetchUserStatus } = useAppealStatus()
  // The modal stands outside the state section, so it stays mounted when a new status removes the
  // button that opened it.
  const [isAppealing, setAppealing] = useState(false)

  // If the first answer says the account isn't suspended, the state stays 'init' and the spinner
  // remains until the route has changed.
  if (!isShowPage) return <Spin delay={PATIENCE_MS} className={css.loading} />
  // One element serves all three branches below, of which at most one is drawn at a time.
  const register = <Button onClick={() => void registerAnew()}>重新注册</Button>
  return (
    <div className={css.page}>
      <header className={css.header}>
        <span role="img" aria-label="BranticOndrel大模型">
          <ProductLogo width={22} height={26} />
        </span>
      </header>
      <main className={css.main}>
        <Circle />
        <h1>
          <Arrow />
          尊敬的用户，您的账号已停止使用
          <Arrow isBackward />
        </h1>
        <Rule />
        <p className={css.agreement}>
          详细内容请查看
          <DocumentLink href={configuration.documents.userAgreement}>《RerovuZuzu用户协议》</DocumentLink>
        </p>
        <section className={css.state} aria-label="申诉" aria-live="polite">
          {appealStatus === 'notAppealed' && (
            <>
              <div className={css.buttons}>
                <Button type="primary" onClick={() => setAppealing(true)}>
                  申诉入口
                </Button>
                {register}
              </div>
              <p>温馨提示：重新注册需使用新手机号</p>
            </>
          )}
          {appealStatus === 'underAppeal' && (
            <>
              <h2>您的申诉已提交</h2>
              <p>后台正在审核中，请耐心等待。您也可选择使用的新手机号重新注册</p>
              {register}
            </>
          )}
          {appealStatus === 'appealFailed' && (
            <>
              <h2>抱歉，您的申诉未通过</h2>
              <p>申诉失败理由：{failReason}</p>
              {register}
            </>
          )}
        </section>
      </main>
      <Operator />
      <AppealModal visible={isAppealing} onCancel={() => setAppealing(false)} fetchUserStatus={fetchUserStatus} />
    </div>
  )
}

/**
 * The numbers come from the position, so the first entry reads （1）, and reordering the list
 * renumbers the clause. The text itself is the key, so no entry may occur twice. `tabIndex` lets
 * the keyboard reach the section although it holds no control.
 */
function Rule() {
  return (
    <section className={css.rule} aria-label="停用原因" tabIndex={0}>
      <p>尊敬的用户，您的账号已触发《RerovuZuzu用户协议》第二条的第2.5项规则，目前已停止使用</p>
      <div className={css.clause}>
        {clauseIntroduction}
        {forbiddenContents.map((content, index) => (
          <div key={content}>
            （{index + 1}）{content}
          </div>
        ))}
      </div>
    </section>
  )
}

/**
 * The address serves as key and as target, so two filings must not share one.
 */
function Operator() {
  const { notice, filings } = configuration.operator
  return (
    <footer className={css.footer}>
      <span>{notice}</span>
      {filings.map(({ text, address }) => (
        <a key={address} href={address} target="_blank" rel="noreferrer">
          {text}
        </a>
      ))}
    </footer>
  )
}
