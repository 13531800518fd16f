/*
 * Draws the desk's navigation: the mode switch, the entries for the other surfaces, the recent
 * conversations and the account. It holds no state of its own; lists and ids come from atoms, the
 * failed conversation from the desk's store, and clicks go back to the desk. When collapsed it is
 * hidden but stays mounted, except for the download popover, which is removed.
 */
import { useAtomValue } from 'jotai'
import { type Ref, useCallback } from 'react'
import { useStore } from 'zustand'
import type { ChatListItem } from '../../shared/service/conversations'
import { Icon, type IconName } from '../shell/ui/marks/Icon'
import { currentChatId, dialogListAtom } from '../conversationList'
import { userInfo } from '../shell/state/account'
import { PaneBoundary } from '../shell/ui/page/PaneBoundary'
import { AccountMenu } from './AccountMenu'
import { type DeskMode, listLoadAtom, mayLeave, openingChatId } from '../conversationList'
import css from './DeskSidebar.module.css'
import { DownloadAppPopover } from './DownloadAppPopover'
import { ModeSwitch } from './ModeSwitch'
import { RecentHistory } from './RecentHistory'
import type { Surface } from './titlebarLayout'
import type { WorkbenchDesk } from './WorkbenchDesk'

interface DeskSidebarProps {
  ref: Ref<HTMLElement>
  desk: WorkbenchDesk
  surface: Surface
  mode: DeskMode
  collapsed: boolean
  readOnly: boolean
}

export function DeskSidebar(props: DeskSidebarProps) {
  const { ref, desk, surface, mode, collapsed, readOnly } = props
  const conversations = useAtomValue(dialogListAtom)
  const { loading, failed } = useAtomValue(listLoadAtom)
  const openId = useAtomValue(currentChatId)
  // The list marks this conversation first, on whatever surface, so a click shows its effect
  // before the conversation is there. Without it, the conversation surface marks the one that
  // failed to open, else the open one, and other surfaces mark none. With 7 opening, 9 failed and
  // 4 open the mark is on 7, and on 9 once nothing is opening.
  const openingId = useAtomValue(openingChatId)
  // Both handlers stay the same between drawings for the same desk, so the list's props don't
  // change without need.
  const expect = useCallback((item: ChatListItem) => desk.expectOpening(item), [desk])
  const open = useCallback((item: ChatListItem) => void desk.openHistory(item), [desk])
  const user = useAtomValue(userInfo)
  // The mode switch is shown only on this surface, and there only while no conversation is open,
  // failed or read-only.
  const isConversation = surface === 'conversation'
  const unopened = useStore(desk.state, (state) => state.unopened)

  // Asks mayLeave first and does nothing when the answer is no. The sidebar itself asks this only
  // for the catalog; the other entries call the desk directly.
  const openCatalog = async (): Promise<void> => {
    if (await mayLeave()) desk.openCatalog({ initialTab: 'skill', entry: 'sidebar' })
  }
  return (
    <aside ref={ref} aria-label="任务导航" hidden={collapsed} className={css.sidebar}>
      <div className={css.brand}>
        <strong>BranticOndrel</strong>
        <span>懂我的AI助手</span>
      </div>
      <nav aria-label="工作台功能" className={css.group}>
        <ModeSwitch
          mode={mode}
          isShown={isConversation && !openId && !readOnly && !unopened}
          isOpen={isConversation && Boolean(openId)}
          onSelect={(selected) => desk.selectMode(selected)}
        />
        <SurfaceToggle
          icon="skills"
          label="技能与连接器"
          open={surface === 'catalog'}
          onClick={() => void openCatalog()}
        />
        <SurfaceToggle
          icon="space"
          label="Ondrel空间"
          open={surface === 'space'}
          onClick={() => void desk.openSurface('space')}
        />
      </nav>
      <PaneBoundary shown={conversations}>
        <RecentHistory
          conversations={conversations}
          loading={loading}
          failed={failed}
          shownId={openingId || (isConversation ? (unopened?.id ?? openId) : '')}
          onExpect={expect}
          onOpen={open}
          onRetry={() => void desk.reloadHistory()}
        />
      </PaneBoundary>
      <footer className={css.footer}>
        <SurfaceToggle
          icon="history"
          label="全部历史"
          description="管理历史记录"
          open={surface === 'history'}
          onClick={() => desk.toggleAllHistory()}
        />
        <div className={css.account}>
          <AccountMenu user={user} collapsed={collapsed} />
          {!collapsed && <DownloadAppPopover />}
        </div>
      </footer>
    </aside>
  )
}

interface SurfaceToggleProps {
  icon: IconName
  label: string
  /**
   * Isn't drawn; it only extends the name read out by assistive technology. '全部历史' with '管理历史记录'
   * is read as '全部历史：管理历史记录'. Without it no aria-label is set and the visible label serves as the
   * name.
   */
  description?: string
  open: boolean
  onClick: () => void
}

function SurfaceToggle({ icon, label, description, open, onClick }: SurfaceToggleProps) {
  return (
    <button
      type="button"
      aria-label={description && `${label}：${description}`}
      aria-expanded={open}
      data-selected={open}
      className={css.entry}
      onClick={onClick}
    >
      <Icon name={icon} />
      {label}
    </button>
  )
}
