/*
 * Shows the version, a button that checks for updates and links to the legal documents. One check
 * runs silently when the rows appear and fills `known`, which sets the note and the button's
 * words; a press runs another that reports its outcome to the user.
 */
import { Button } from 'antd'
import { useEffect, useState } from 'react'
import type { UpdateInfo } from '../../../shared/service/account'
import { checkUpdateInfo, isCancelled } from '../../shell/api'
import { configuration } from '../../shell/configuration'
import { tell } from '../../shell/host'
import { isHarmonyOS } from '../../shell/platform'
import { popups } from '../../shell/popups'
import { Row, RowGroup } from '../../shell/ui/rows/Row'
import { Chevron } from '../Chevron'
import { useClientVersion } from '../useClientVersion'

const { documents, operator } = configuration
const links = [
  { text: '隐私协议', address: documents.privacyPolicy },
  { text: '用户协议', address: documents.userAgreement },
  operator.algorithmFiling,
]

const logFailure = (error: unknown): void => {
  if (!isCancelled(error)) console.warn('检查更新出错', error)
}

const wayToUpdate = (): string =>
  isHarmonyOS() ? '请通过鸿蒙应用市场或安装渠道更新' : 'Linux 版不会自动更新：请获取最新的代码，再运行 npm start'

export function About() {
  const version = useClientVersion()
  const [known, setKnown] = useState<UpdateInfo>()
  const [isBusy, setBusy] = useState(false)

  useEffect(() => {
    // Nobody asked for this check, so a failure is only logged, and a required upgrade goes to the
    // host under another message than after a press.
    checkUpdateInfo().then((info) => {
      setKnown(info)
      if (info?.upgradeRequired) tell('update:create-window', info)
    }, logFailure)
  }, [])

  const check = async (): Promise<void> => {
    setBusy(true)
    try {
      const info = await checkUpdateInfo()
      // A required upgrade comes first, even where the system manages updates. An answer without
      // any information counts as up to date.
      if (info?.upgradeRequired) tell('update:show', info)
      else if (info?.updateManagedBySystem) void popups.message.info(wayToUpdate())
      else void popups.message.info('当前已是最新版本')
    } catch (error) {
      logFailure(error)
      if (!isCancelled(error)) void popups.message.error('暂时无法检查更新，请稍后重试')
    } finally {
      setBusy(false)
    }
  }
  // Where the system manages updates the words stay the same during a check, and only the button's
  // loading sign shows it.
  const wordOfButton = known?.updateManagedBySystem ? '查看更新方式' : isBusy ? '检查更新中' : '检查更新'
  return (
    <RowGroup>
      <Row
        title={`版本：V${version}`}
        note={known?.upgradeRequired && `更新到：V${known.latestVersion ?? ''}`}
        end={
          <Button loading={isBusy} onClick={() => void check()}>
            {wordOfButton}
          </Button>
        }
      />
      {links.map(({ text, address }) => (
        <Row key={text} title={text} end={<Chevron />} onOpen={() => void window.open(address)} />
      ))}
    </RowGroup>
  )
}
