/*
 * Shows the signed-in account as a button with a menu, from which settings, feedback, signing out
 * and, on Linux, quitting are reached. A chosen entry first closes the menu; its key then decides
 * whether a dialog opens here, the application is told to quit, or the settings window is asked
 * for. `open` belongs to the menu and `dialog` to the two dialogs, of which one at most is open.
 * Name and picture come from the profile atom first and from `user` where that has none.
 */
import { Dropdown, type MenuProps } from 'antd'
import { useAtomValue } from 'jotai'
import { lazy, Suspense, useRef, useState, type KeyboardEvent } from 'react'
import type { SettingsSection } from '../../shared/channels/featureWindows'
import type { AccountRecord } from '../../shared/service/account'
import { LogoutModal, signOut } from '../account'
import { userInfoProfileAtom } from '../shell/state/account'
import { At } from '../shell/ui/floating/At'
import { Avatar } from '../shell/ui/things/Avatar'
import { Icon, type IconName } from '../shell/ui/marks/Icon'
import { IconButton } from '../shell/ui/marks/IconButton'
import { hasOpened } from '../shell/hasOpened'
import { ask, tell } from '../shell/host'
import { isLinux } from '../shell/platform'
import { endMenuKey } from '../shell/ui/floating/endMenuKey'
import { OnceOpen } from '../shell/ui/floating/OnceOpen'
import css from './AccountMenu.module.css'
import { useProfileRefresh } from '../shell/state/useProfileRefresh'

/**
 * The dialog's code is fetched when it is first rendered. `lazy` expects a default export, so the
 * named one is wrapped.
 */
const FeedbackModal = lazy(async () => ({
  default: (await import('../account/feedback/FeedbackModal')).FeedbackModal,
}))

const entry = (key: string, icon: IconName, label: string) => ({ key, label, icon: <Icon name={icon} size={16} /> })

/**
 * The keys carry meaning: except for 'feedback', 'logout' and 'quit', each is passed on as the
 * section of the settings to open. A new entry needs either a section of that name or a branch in
 * `handleEntry`.
 */
const items: NonNullable<MenuProps['items']> = [
  entry('profile', 'user', '个人资料'),
  { type: 'divider' },
  entry('general', 'settings', '设置'),
  entry('appearance', 'appearance', '外观'),
  entry('feedback', 'feedback', '意见反馈'),
  entry('about', 'about', '关于与更新'),
  { type: 'divider' },
  entry('logout', 'signOut', '退出登录'),
]
/** On Linux there may be no tray from which the application could be ended. */
const getItems = (): MenuProps['items'] =>
  isLinux() ? [...items, { ...entry('quit', 'power', '退出Ondrel'), extra: 'Ctrl+Q' }] : items

const openSettings = (section: SettingsSection): Promise<boolean> =>
  hasOpened(ask('feature-window:open', 'settings', section), '设置窗口未能打开，请重试')

/**
 * Anything but text counts as empty, so the next candidate for the name or the picture gets its
 * turn.
 */
const text = (value: unknown): string => (typeof value === 'string' ? value : '')

export function AccountMenu({ user, collapsed }: { user: AccountRecord | null; collapsed: boolean }) {
  const profile = useAtomValue(userInfoProfileAtom)
  const [open, setOpen] = useState(false)
  const trigger = useRef<HTMLButtonElement>(null)
  const [dialog, setDialog] = useState<'feedback' | 'logout' | null>(null)
  useProfileRefresh()

  // With `||` an empty nickname is passed over like a missing one: if both nicknames are empty,
  // `name` is shown, and without that the general label.
  const name = profile.nickname || text(user?.nickname) || text(user?.name) || '我的账户'
  const picture = profile.avatar || text(user?.avatar)

  // The focus goes back to the button, or keyboard users would lose their place when the menu
  // disappears.
  const close = (): void => {
    setOpen(false)
    trigger.current?.focus()
  }
  // Key presses inside the menu bubble up to the wrapper drawn by `popupRender`, where this
  // listens.
  const handleKeyDown = ({ key }: KeyboardEvent): void => {
    if (key === 'Escape') close()
  }
  const handleEntry: MenuProps['onClick'] = (choice) => {
    endMenuKey(choice)
    const { key } = choice
    // Comes before the dialog is set, so the focus is back on the button before a dialog opens.
    close()
    if (key === 'feedback' || key === 'logout') setDialog(key)
    else if (key === 'quit') tell('application:quit')
    else void openSettings(key as SettingsSection)
  }
  const handleSignOut = async (): Promise<void> => {
    // The dialog stays open when `signOut` answers false, so the user can try again or cancel.
    if (await signOut()) setDialog(null)
  }
  // The button isn't a child of the Dropdown: it toggles `open` itself, and `At` receives its
  // element instead. Closing from the Dropdown's side arrives through `onOpenChange`. The separate
  // settings button is drawn only while there is room, that is, not collapsed. `Suspense` has no
  // fallback, so nothing shows while the feedback dialog is being fetched.
  return (
    <>
      <button
        ref={trigger}
        type="button"
        aria-label={`个人账户 ${name}`}
        aria-haspopup="menu"
        aria-expanded={open}
        data-collapsed={collapsed}
        className={css.account}
        onClick={() => setOpen(!open)}
      >
        <Avatar kind="person" size={26} src={picture} name="" />
        <span>{name}</span>
      </button>
      <OnceOpen open={open}>
        <Dropdown
          open={open}
          onOpenChange={setOpen}
          trigger={['click']}
          placement="topLeft"
          autoFocus
          menu={{ items: getItems(), selectable: false, onClick: handleEntry, 'aria-label': '个人菜单' }}
          popupRender={(menu) => (
            <div className={css.menu} onKeyDown={handleKeyDown}>
              <div className={css.identity}>
                <Avatar kind="person" src={picture} name="" />
                <strong>{name}</strong>
              </div>
              {menu}
            </div>
          )}
        >
          <At element={trigger} />
        </Dropdown>
      </OnceOpen>
      {!collapsed && <IconButton icon="settings" label="设置" size={32} onClick={() => void openSettings('general')} />}
      <OnceOpen open={dialog === 'feedback'}>
        <Suspense>
          <FeedbackModal visible={dialog === 'feedback'} onClose={() => setDialog(null)} />
        </Suspense>
      </OnceOpen>
      <OnceOpen open={dialog === 'logout'}>
        <LogoutModal visible={dialog === 'logout'} onCancel={() => setDialog(null)} onLogout={handleSignOut} />
      </OnceOpen>
    </>
  )
}
