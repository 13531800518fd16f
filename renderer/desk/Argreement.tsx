/*
 * Asks for consent to the agreement in a dialog that gives the user no means of dismissing it.
 * Content first counts down the reading time beside a single disabled button; at zero the buttons
 * for leaving and accepting take its place. Accepting needs the ticked checkbox, then a successful
 * request, and ends in a page reload, while leaving signs out. Whether the dialog shows is up to
 * the caller through `open`.
 */
import { Button, Checkbox, Modal } from 'antd'
import { useEffect, useRef, useState } from 'react'
import { DocumentLink, signOut } from '../account'
import { userAgreement } from '../shell/api'
import { configuration } from '../shell/configuration'
import { popups } from '../shell/popups'
import { tellFailure } from '../shell/tellFailure'
import css from './Argreement.module.css'

const READING_SECONDS = 5

function Documents() {
  const { userAgreement: agreement, privacyPolicy } = configuration.documents
  return (
    <>
      <DocumentLink href={agreement}>《RerovuZuzu用户协议》</DocumentLink>
      <DocumentLink href={privacyPolicy}>《RerovuZuzu隐私政策》</DocumentLink>
    </>
  )
}

/** The user agreement, which stands before the first use. */
export function Argreement({ open }: { open: boolean }) {
  return (
    <Modal
      open={open}
      width={1000}
      centered
      closable={false}
      keyboard={false}
      mask={{ closable: false }}
      footer={null}
      title={<span className={css.title}>BranticRerovuZuzu温馨提示</span>}
    >
      <Content />
    </Modal>
  )
}

function Content() {
  const [seconds, setSeconds] = useState(READING_SECONDS)
  const [isAccepted, setAccepted] = useState(false)
  const [isBusy, setBusy] = useState(false)
  const text = useRef<HTMLDivElement>(null)
  const acceptance = useRef<HTMLDivElement>(null)
  // reading begins at the beginning, not at the first link
  useEffect(() => text.current?.focus(), [])

  // Each run sets one timeout, and the changed count runs the effect again: 5, 4, 3, 2, 1, 0,
  // after which no timer is set. The cleanup clears a pending timeout when the content goes away.
  useEffect(() => {
    if (seconds === 0) return
    const timer = setTimeout(() => setSeconds(seconds - 1), 1000)
    return () => clearTimeout(timer)
  }, [seconds])

  const accept = async (): Promise<void> => {
    // The button stays clickable without the tick, so this check is what holds the request back.
    // The checkbox is scrolled into view because the long text may have pushed it out of sight.
    if (!isAccepted) {
      acceptance.current?.scrollIntoView({ block: 'nearest' })
      void popups.message.warning('请勾选同意用户协议和隐私政策')
      return
    }
    // Busy stays set after success, since the reload replaces the page. Only a failure clears it,
    // so that the user can try again.
    setBusy(true)
    try {
      await userAgreement()
      window.location.reload()
    } catch (error) {
      setBusy(false)
      tellFailure(error, '提交失败，请稍后重试')
    }
  }
  return (
    <div className={css.agreement}>
      <div ref={text} tabIndex={-1} className={css.text}>
        <p>尊敬的用户，您好！欢迎使用BranticOndrel。在开始之前，请您花一点时间阅读以下内容。</p>
        <p>
          点击确认或使用本服务，即表示您已阅读、理解并接受
          <Documents />
          的全部内容。
        </p>
        <p>
          请您确保输入的内容合法合规，不侵犯他人的隐私、名誉与知识产权，也不要输入涉及国家秘密、商业秘密或他人个人信息的内容。您需要对自己输入的内容以及对生成内容的使用承担责任。
        </p>
        <p>
          本服务的回答由人工智能模型生成，可能存在错误、遗漏或过时之处，不代表我们的立场，也不能替代医疗、法律、金融等专业意见。重要信息请您自行核实。
        </p>
        <p>您可以通过回答下方的“赞”和“踩”告诉我们您的感受，每一条反馈都会帮助我们把产品做得更好。</p>
        <p className={css.signature}>
          BranticRerovuZuzu服务团队
          <br />
          2023年9月4日
        </p>
      </div>
      <div ref={acceptance}>
        <Checkbox checked={isAccepted} onChange={({ target }) => setAccepted(target.checked)}>
          勾选即表示您同意并接受
          <Documents />
        </Checkbox>
      </div>
      <div className={css.buttons}>
        {seconds > 0 ? (
          <Button disabled>请仔细阅读使用规则（{seconds}秒）</Button>
        ) : (
          <>
            <Button onClick={() => void signOut()}>取消退出</Button>
            <Button type="primary" loading={isBusy} onClick={() => void accept()}>
              同意体验
            </Button>
          </>
        )}
      </div>
    </div>
  )
}
