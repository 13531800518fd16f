/*
 * Lays out the desk's main area, where `surface` decides what is seen. The catalog and the history
 * are mounted only while they are shown. The conversation and, once visited, the personal space
 * are merely hidden, so their local state survives a change of surface. When a conversation
 * couldn't be opened, a notice with a retry takes the place of both the conversation and the
 * caution beneath it.
 */
import { useAtomValue } from 'jotai'
import { lazy, Suspense, useCallback, useState, type Ref } from 'react'
import type { ChatListItem } from '../../shared/service/conversations'
import { ConversationSkeleton } from '../answers'
import { groundThemeAtom } from '../chat'
import { useTaskHelperSidePanel } from '../preview'
import { SkillConnectorCatalog } from '../work'
import { currentChatId, openingAtom } from '../conversationList'
import { StateNotice } from '../shell/ui/page/StateNotice'
import { PaneBoundary } from '../shell/ui/page/PaneBoundary'
import { Coverable } from './Coverable'
import { DeskConversation } from './DeskConversation'
import { useRetryOnline } from '../shell/useRetryOnline'
import css from './DeskMain.module.css'
import type { DeskState } from './deskState'
import type { Surface } from './titlebarLayout'
import type { WorkbenchDesk } from './WorkbenchDesk'

/**
 * Fetched when first rendered, which for the history is the first visit to its surface.
 */
const History = lazy(async () => ({ default: (await import('../history/History')).History }))
/**
 * DeskMain renders this dialog on every surface, so its chunk is requested with the first drawing.
 * Its Suspense has no fallback, and nothing shows in the meantime.
 */
const SlidesDialog = lazy(async () => ({ default: (await import('../slides/SlidesDialog')).SlidesDialog }))
const FileSpacePanel = lazy(async () => ({ default: (await import('../space/FileSpacePanel')).FileSpacePanel }))

interface DeskMainProps {
  ref: Ref<HTMLElement>
  desk: WorkbenchDesk
  state: DeskState
  surface: Surface
  title: string
  onSpaceNavigationWidth: (width: number) => void
}

export function DeskMain({ ref, desk, state, surface, title, onSpaceNavigationWidth }: DeskMainProps) {
  // Marks the conversation area as busy while another conversation opens, even if the present one
  // is ready.
  const isOpening = useAtomValue(openingAtom) !== null
  const chatId = useAtomValue(currentChatId)
  // The empty id stands for a conversation that doesn't exist yet; the hidden heading with the
  // title is left out for it.
  const isNew = chatId === ''
  const isConversation = surface === 'conversation'
  // Uses the same retry as the button in the notice, and only while that notice is on screen. The
  // callback looks at `unopened` again because it may be null on a drawing where the condition is
  // false.
  useRetryOnline(isConversation && state.unopened !== null, () => state.unopened?.retry())
  // Keeps its identity between drawings as long as the desk is the same, so the history list
  // doesn't get a new handler each time.
  const openChat = useCallback((item: ChatListItem) => void desk.openHistory(item), [desk])
  return (
    <main ref={ref} tabIndex={-1} aria-label="任务内容" className={css.main} data-surface={surface}>
      {isConversation && !isNew && <h1 className="visually-hidden">{title}</h1>}
      {surface === 'catalog' && (
        <div className={css.surface}>
          <PaneBoundary>
            <SkillConnectorCatalog
              {...state.catalogOptions}
              onClose={() => desk.closeCatalog()}
              onUse={(capability) => desk.takeCapability(capability)}
            />
          </PaneBoundary>
        </div>
      )}
      {surface === 'history' && (
        <div className={css.surface}>
          <PaneBoundary>
            <Suspense fallback={<ConversationSkeleton contentOnly />}>
              <History embedded onOpenChat={openChat} />
            </Suspense>
          </PaneBoundary>
        </div>
      )}
      <KeptSpace key={state.spaceKey} active={surface === 'space'} onNavigationWidthChange={onSpaceNavigationWidth} />
      {isConversation && state.unopened && (
        <div className={css.surface}>
          <StateNotice
            kind="failed"
            title="历史记录加载失败，请重试"
            action={{ label: '重试', onClick: state.unopened.retry }}
          />
        </div>
      )}
      <div
        hidden={!isConversation || state.unopened !== null}
        aria-busy={!state.ready || isOpening}
        data-conversation-typography
        className={css.conversation}
      >
        <Coverable isReadOnly={state.readOnlyRecord}>
          <PaneBoundary shown={`${chatId}/${state.surfaceKey}`}>
            <DeskConversation desk={desk} state={state} />
          </PaneBoundary>
        </Coverable>
      </div>
      {isConversation && !state.unopened && <Caution />}
      <Suspense>
        <SlidesDialog />
      </Suspense>
    </main>
  )
}

interface KeptSpaceProps {
  active: boolean
  onNavigationWidthChange: (width: number) => void
}

/** The personal space loads when it is first shown, and keeps its place while hidden. */
function KeptSpace({ active, onNavigationWidthChange }: KeptSpaceProps) {
  // Goes from false to true and never back. Only a new spaceKey, which remounts the component,
  // starts again from `active` and so drops the hidden panel.
  const [wasShown, setWasShown] = useState(active)
  // Setting state while drawing makes React draw again at once, before anything reaches the
  // screen, so the first visit shows no empty frame. The check on wasShown keeps this from
  // looping.
  if (active && !wasShown) setWasShown(true)
  return (
    wasShown && (
      <div hidden={!active} className={css.surface}>
        <PaneBoundary shown={active}>
          <Suspense fallback={<ConversationSkeleton contentOnly />}>
            <FileSpacePanel active={active} onNavigationWidthChange={onNavigationWidthChange} />
          </Suspense>
        </PaneBoundary>
      </div>
    )
  )
}

/** Below the conversation, and so beside its panel. */
function Caution() {
  const { active, collapsed, expanded, displayWidth, besideWidth } = useTaskHelperSidePanel()
  const theme = useAtomValue(groundThemeAtom)
  // A collapsed panel counts as not showing, so the caution stays visible then even if `expanded`
  // is still set.
  const panelShows = active && !collapsed
  // Keeps the text out of the panel's room. With the panel showing, displayWidth is used as it is;
  // otherwise besideWidth is a percentage, so 20 gives '20%'.
  const marginRight = panelShows ? displayWidth : `${besideWidth}%`
  return (
    <p data-theme={theme} hidden={panelShows && expanded} className={css.caution} style={{ marginRight }}>
      内容由 AI 生成，请核实重要信息
    </p>
  )
}
