/*
 * Shows the account with a menu for settings, the app download, feedback and signing out. At most
 * one dialog is open at a time, and the card is hidden behind it. That same state holds the panel
 * open and switches off the card's own keys, so that Escape or an arrow pressed in a dialog
 * doesn't reach the menu. The main process is told through the shell's host to close or hold the
 * panel, and in turn tells what the panel should show.
 */
import { Modal } from 'antd'
import { useEffect, useState } from 'react'
import type { AccountPanelContent } from '../../../shared/channels/menuPanels'
import { FeedbackModal, LogoutModal, signOut } from '../../account'
import { hasOpened } from '../../shell/hasOpened'
import { ask, onPush, tell } from '../../shell/host'
import { AppDownloadQr } from '../../shell/ui/floating/AppDownloadQr'
import { Avatar } from '../../shell/ui/things/Avatar'
import { Icon, type IconName } from '../../shell/ui/marks/Icon'
import css from './AccountCard.module.css'
import { useCardProfile } from './useCardProfile'

type Dialog = 'download' | 'feedback' | 'logout'

const hide = (): void => tell('menu-panel:close', 'account')

async function openSettings(): Promise<void> {
  // The panel stays open if the settings did not open, so that the user can try again.
  if (await hasOpened(ask('tab:create-route', 'settings', null))) hide()
}

/** The panel goes with the session. */
const signOutHere = async (): Promise<void> => {
  await signOut()
}

/** Goes through the menu in a circle, from its beginning or end. */
function focusEntry(step: 1 | -1): void {
  const entries = Array.from(document.querySelectorAll<HTMLElement>('[role=menuitem]'))
  const current = entries.findIndex((entry) => entry === document.activeElement)
  // With four entries, a step down from the last gives 4 % 4 = 0, the first; a step up from the
  // first gives -1, which at() reads as the last. With no entry focused, current is -1: down gives
  // 0, but up would give -2, the last but one, hence the case of its own. An empty menu focuses
  // nothing.
  entries.at(current === -1 && step === -1 ? -1 : (current + step) % entries.length)?.focus()
}

/** The account in a card over the main window; a click beside it closes it. */
export function AccountCard() {
  // All three are undefined until the profile has loaded; the card then reads as signed out and
  // offers no entry for signing out.
  const { nickname, account, avatar } = useCardProfile()
  const [dialog, setDialog] = useState<Dialog>()
  const [content, setContent] = useState<AccountPanelContent>('settings')
  useEffect(() => {
    // the first showing comes before this page listens
    void ask('account-panel:content').then(setContent)
    return onPush('account-panel:prepare', setContent)
  }, [])
  // Also told once at the start, with false, which releases a hold.
  useEffect(() => tell('menu-panel:hold', dialog !== undefined), [dialog])
  useEffect(() => {
    const handleKey = (event: KeyboardEvent): void => {
      // A key that an inner control has already dealt with is left alone, too.
      if (event.defaultPrevented || dialog) return
      if (event.key === 'Escape') hide()
      if (event.key === 'ArrowDown' || event.key === 'ArrowUp') {
        // Keeps the arrows from scrolling the page as well.
        event.preventDefault()
        focusEntry(event.key === 'ArrowDown' ? 1 : -1)
      }
    }
    // The handler sees the dialog of its own render, so it is replaced whenever the dialog
    // changes.
    document.addEventListener('keydown', handleKey)
    return () => document.removeEventListener('keydown', handleKey)
  }, [dialog])

  const close = (): void => setDialog(undefined)
  const entry = (icon: IconName, label: string, onClick: () => void) => (
    <button type="button" role="menuitem" onClick={onClick}>
      <Icon name={icon} size={16} />
      {label}
    </button>
  )
  return (
    <main className={css.window}>
      <button type="button" className={css.outside} aria-label="关闭" tabIndex={-1} onClick={hide} />
      <section className={css.card} aria-label="账号" hidden={dialog !== undefined || content === 'feedback'}>
        <header>
          <Avatar kind="person" src={avatar} name="" />
          <h1 title={nickname}>{nickname || (account ? '用户' : '未登录用户')}</h1>
          <p>{account || '请先登录'}</p>
        </header>
        <div role="menu" aria-label="账号">
          {entry('settings', '设置', () => void openSettings())}
          {entry('phone', '下载OndrelAPP', () => setDialog('download'))}
          {entry('feedback', '意见反馈', () => setDialog('feedback'))}
          {account && entry('signOut', '退出登录', () => setDialog('logout'))}
        </div>
      </section>
      <Modal open={dialog === 'download'} title="扫码下载" width={228} centered footer={null} onCancel={close}>
        <AppDownloadQr />
        <div className={css.caption}>BranticOndrelAPP</div>
      </Modal>
      <FeedbackModal visible={dialog === 'feedback'} onClose={close} />
      <LogoutModal visible={dialog === 'logout'} onCancel={close} onLogout={signOutHere} />
    </main>
  )
}
