/*
 * Shows the consent to usage statistics to everyone and the account rows only to those signed in.
 * The rows for signing out and for deleting the account set one `dialog` value, from which both
 * dialogs take their visibility, and `close` clears it. The consent switch works apart from this,
 * with a stored setting and a busy flag of its own.
 */
import { Switch } from 'antd'
import { useAtomValue } from 'jotai'
import { lazy, Suspense, useState } from 'react'
import { LogoutModal, signOut } from '../../account'
import { config } from '../../shell/environment'
import { popups } from '../../shell/popups'
import { userInfoProfileAtom } from '../../shell/state/account'
import { useSignedIn } from '../../shell/state/signedIn'
import { Row, RowGroup } from '../../shell/ui/rows/Row'
import { Section } from '../../shell/ui/page/Section'
import { Chevron } from '../Chevron'
import { useStoredSetting } from '../useStoredSetting'

/**
 * `lazy` expects a module with a default export, so the named export is wrapped as one. The import
 * runs when the component is first rendered.
 */
const DeleteAccount = lazy(async () => ({
  default: (await import('../../account/deletion/DeleteAccount')).DeleteAccount,
}))

/** Some site addresses leave their scheme to the page, which comes from a file here. */
const securityPage = (): string => new URL('user/security', new URL(config.CONSOLE, 'https://site/')).href

export function Privacy() {
  const profile = useAtomValue(userInfoProfileAtom)
  const signedIn = useSignedIn()
  // One value for both dialogs, so they can't be open together. Undefined means that neither is.
  const [dialog, setDialog] = useState<'logout' | 'delete'>()
  /** Its dialog is fetched when it is first wanted. */
  const [wantsDeletion, setWantsDeletion] = useState(false)
  const close = (): void => setDialog(undefined)
  return (
    <>
      <Section title="隐私">
        <RowGroup>
          <StatisticsConsent />
        </RowGroup>
      </Section>
      {signedIn && (
        <Section title="账户">
          <RowGroup>
            <Row title="安全设置" end={<Chevron />} onOpen={() => void window.open(securityPage())} />
            <Row title="退出登录" end={<Chevron />} onOpen={() => setDialog('logout')} />
            <Row
              title="注销账号"
              end={<Chevron />}
              onOpen={() => {
                // Never set back: after closing, the dialog stays mounted and is only told to
                // hide, so opening it again needs no new fetch.
                setWantsDeletion(true)
                setDialog('delete')
              }}
            />
          </RowGroup>
        </Section>
      )}
      <LogoutModal
        visible={dialog === 'logout'}
        onCancel={close}
        onLogout={async () => {
          // The dialog closes only when `signOut` answers true. Otherwise it stays open for
          // another try or for cancelling.
          if (await signOut()) close()
        }}
      />
      <Suspense>
        {wantsDeletion && (
          <DeleteAccount isDeleteAccountShow={dialog === 'delete'} handleCancel={close} userInfo={profile} />
        )}
      </Suspense>
    </>
  )
}

/**
 * The switch is controlled by the stored value and doesn't move on the click itself. Any value but
 * 'withdrawn' shows as on, and the switch is disabled until the setting is known.
 */
function StatisticsConsent() {
  const { value, isKnown, save } = useStoredSetting('statistics-consent-v1')
  const [isBusy, setBusy] = useState(false)
  const change = async (on: boolean): Promise<void> => {
    // While a save runs the switch is marked busy but not disabled, so further clicks arrive here
    // and are dropped.
    if (isBusy) return
    setBusy(true)
    try {
      // Turning it off stores 'withdrawn' and doesn't erase the setting, as a missing value would
      // show as on again.
      await save(on ? 'granted' : 'withdrawn')
    } catch {
      void popups.message.error('设置未保存，请重试')
    } finally {
      // Runs after a failure too. Without it, one failed save would block every later click.
      setBusy(false)
    }
  }
  return (
    <Row
      title="使用情况统计"
      note="在同意隐私政策后，收集页面访问、功能使用和操作结果，用于改善体验。不包含对话正文、文件内容或文件路径。关闭后停止采集并清除本机待上传的统计数据。"
      end={
        <Switch
          aria-label="使用情况统计"
          aria-busy={isBusy}
          checked={value !== 'withdrawn'}
          disabled={!isKnown}
          onChange={(on) => void change(on)}
        />
      }
    />
  )
}
