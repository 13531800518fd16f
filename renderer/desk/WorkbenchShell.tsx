/*
 * Draws the whole desk and keeps one WorkbenchDesk alive for as long as it is mounted. Each render
 * derives its values in a chain: desk state and atoms give the surface, then the conversation that
 * is expected, then the title, and last the title bar's layout. The sidebar and main area get the
 * desk to act on and plain values to draw, while their measured widths flow back into the layout.
 * Effects start the desk, join it to the host and report what is shown.
 */
import { useAtomValue } from 'jotai'
import { useEffect, useRef, useState, useSyncExternalStore } from 'react'
import { useStore } from 'zustand'
import { useVedrixStore } from '../chat'
import { usePersonalSpace } from '../space'
import { useTaskHelperSidePanel } from '../preview'
import { currentChatId, deskModeAtom, dialogListAtom, openingAtom, useCompanionName } from '../conversationList'
import { useSearchKey } from '../shell/useSearchKey'
import { useElementWidth } from '../preview'
import { userInfo } from '../shell/state/account'
import { loadAgentRecommendations } from './agentRecommendations'
import { connectToHost } from './deskMessages'
import { DragFileUploader } from './DragFileUploader'
import { DeskMain } from './DeskMain'
import { DeskSidebar } from './DeskSidebar'
import { surfaceOf } from './deskState'
import { deskTitle, titlebarLayout } from './titlebarLayout'
import { useSurfaceReports, useTaskActivity, useTitlebar, useWindowTitle } from './useDeskReports'
import { WorkbenchDesk } from './WorkbenchDesk'
import css from './WorkbenchShell.module.css'

/** Windows in which sidebar, conversation and file are too many. */
const NARROW = '(width <= 1000px)'

/**
 * Stays outside the component because useSyncExternalStore subscribes anew whenever it is given
 * another function.
 */
function watchWidth(callback: () => void): () => void {
  const query = matchMedia(NARROW)
  query.addEventListener('change', callback)
  return () => query.removeEventListener('change', callback)
}
const useIsNarrow = (): boolean => useSyncExternalStore(watchWidth, () => matchMedia(NARROW).matches)

/** The desk: a sidebar, and a main area that shows the conversation or one of the surfaces beside it. */
export function WorkbenchShell() {
  // The initialiser runs only on the first render, so all effects and children share one desk.
  const [desk] = useState(() => new WorkbenchDesk())
  const state = useStore(desk.state)
  const isShowSpace = usePersonalSpace((space) => space.isShowSpace)
  const chosenMode = useAtomValue(deskModeAtom)
  const mode = state.ready ? chosenMode : 'work'
  const conversations = useAtomValue(dialogListAtom)
  const chatId = useAtomValue(currentChatId)
  const previewFillsWindow = useTaskHelperSidePanel(
    ({ active, collapsed, expanded }) => active && !collapsed && expanded,
  )

  const isPreviewOpen = useTaskHelperSidePanel(({ active, collapsed }) => active && !collapsed)
  const isCrowded = useIsNarrow() && isPreviewOpen
  useEffect(() => (isCrowded ? desk.makeRoom() : undefined), [desk, isCrowded])

  const sidebar = useRef<HTMLElement>(null)
  const main = useRef<HTMLElement>(null)
  const sidebarWidth = useElementWidth(sidebar)
  const [spaceNavigation, setSpaceNavigation] = useState(0)

  const opening = useAtomValue(openingAtom)
  const companion = useCompanionName() || state.recordName
  const surface = opening ? 'conversation' : surfaceOf(state, isShowSpace)
  // also of one that can't be opened
  const expected = opening ? (opening.chatId ?? '') : state.unopened?.id || undefined
  // An expected id of '' still counts, hence `??`: while a new conversation is opening, the title
  // must not come from the former chatId. The companion's name is left out then too, as it may
  // still belong to the former conversation.
  const title = deskTitle(surface, mode, conversations, expected ?? chatId, expected === undefined ? companion : '')
  const isEditorOpen = useVedrixStore(({ vedrix }) => vedrix)
  const layout = titlebarLayout(surface, { sidebar: sidebarWidth, spaceNavigation }, title)
  useTitlebar(isEditorOpen ? { ...layout, title: '写作编辑器', covered: true } : layout, state.sidebarCollapsed)
  // Here '' and undefined count alike: with no conversation open or expected, the window gets an
  // empty title.
  useWindowTitle(surface === 'conversation' && !expected && !chatId ? '' : title)
  useSurfaceReports(surface, mode)
  useTaskActivity()
  useSearchKey()

  const uid = useAtomValue(userInfo)?.uid
  // Waits until the account is known, and asks again only when the uid changes.
  useEffect(() => {
    if (uid !== undefined) loadAgentRecommendations(uid)
  }, [uid])

  // The desk must be started before it is connected, since connecting follows the page's address
  // and lets the host send at once. The cleanup goes backwards, so no message reaches a desk that
  // has ended.
  useEffect(() => {
    desk.start()
    const disconnect = connectToHost(desk)
    return () => {
      disconnect()
      desk.end()
    }
  }, [desk])

  return (
    <div className={css.workbench}>
      <button type="button" className={css.skip} onClick={() => main.current?.focus()}>
        跳至任务内容
      </button>
      <DeskSidebar
        ref={sidebar}
        desk={desk}
        surface={surface}
        mode={mode}
        collapsed={state.sidebarCollapsed || previewFillsWindow}
        readOnly={state.readOnlyRecord}
      />
      <DeskMain
        ref={main}
        desk={desk}
        state={state}
        surface={surface}
        title={title}
        onSpaceNavigationWidth={setSpaceNavigation}
      />
      <DragFileUploader desk={desk} />
    </div>
  )
}
