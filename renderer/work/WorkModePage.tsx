/*
 * Lays out the conversation, its composer and the welcome, from two stores: the runtime tells
 * which conversation is open and how its history stands, the task helper holds the messages. The
 * choice of a conversation flows from the list into the runtime through useOpenConversation.
 * Questions go the other way, from the composer through one WorkConversation, and the page reaches
 * into the composer by a ref to focus it, fill it or send again. Messages, file shelf and
 * suggestions are loaded as separate chunks.
 */
import { getDefaultStore } from 'jotai'
import { lazy, Suspense, useCallback, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { useStore } from 'zustand'
import { ConversationSkeleton, ConversationViewport, Welcome } from '../answers'
import { useTaskHelperStore } from '../conversation'
import conversationCss from '../answers/viewport/conversation.module.css'
import { currentChatId, onConversationChange } from '../conversationList'
import { FilePreviewLayout } from '../preview'
import { PaneBoundary } from '../shell/ui/page/PaneBoundary'
import { StateNotice } from '../shell/ui/page/StateNotice'
import { useRetryOnline } from '../shell/useRetryOnline'
import type { CatalogTab, IncomingCapability } from './capability'
import { putDraftsAway } from './draft/drafts'
import { taskRuntime } from './taskRuntime'
import { type ComposerHandle, WorkComposer } from './WorkComposer'
import { WorkConversation } from './WorkConversation'
import { HISTORY_TEXT } from './runtime/failures'
import { loadStream } from './runtime/TaskRuntime'

/**
 * Shared by the lazy component and the idle preload: importing a module again gives the one
 * already loaded.
 */
const loadList = () => import('../answers/taskList/TaskHelperMessageList')
const TaskMessages = lazy(async () => ({ default: (await loadList()).TaskHelperMessageList }))
const FileShelf = lazy(async () => {
  const { TaskHelperFileShelfContainer } = await import('../answers/files/shelf/TaskHelperFileShelf')
  return { default: TaskHelperFileShelfContainer }
})
const Suggestions = lazy(async () => ({ default: (await import('./welcome/Suggestions')).Suggestions }))

interface WorkModePageProps {
  /** A skill or connector for the next task. */
  incomingCapability: IncomingCapability | null
  /**
   * Called once the capability is in the draft, so the owner can let go of it.
   */
  onCapabilityConsumed: () => void
  onOpenCatalog: (tab: CatalogTab) => void
  /**
   * Called after a conversation was created or named here, not when another one is chosen.
   */
  onConversationChanged: () => void
}

/** Hands tasks over and shows how they go; the desk opens here. */
export function WorkModePage(props: WorkModePageProps) {
  const { incomingCapability, onCapabilityConsumed, onOpenCatalog, onConversationChanged } = props
  // Made once for each mounted page, so a running creation and the count of changes survive a new
  // render.
  const [page] = useState(() => new WorkConversation())
  const changes = useStore(page.changes)
  // Zero is the count at the start, so mounting reports nothing. As an effect event it calls the
  // newest callback without running again when that callback changes.
  const tellChange = useEffectEvent(() => changes > 0 && onConversationChanged())
  useEffect(() => void tellChange(), [changes])
  const composer = useRef<ComposerHandle>(null)
  // Keeps its identity between renders and looks the composer up only when it is called.
  const retry = useCallback(() => composer.current?.sendAgain(), [])
  const { conversation, history, isReturned } = useStore(taskRuntime.state)
  // Selects a number, because a filtered array would be new at each look and count as a change. It
  // is part of followKey: a second question in conversation 8 turns '8/1' into '8/2'.
  const questions = useTaskHelperStore((state) => state.getMessages().filter(({ role }) => role === 'user').length)
  const hasMessages = useTaskHelperStore((state) => state.getMessages().length > 0)
  useOpenConversation()
  useEffect(() => {
    // by the first question what asks it and draws its answer is there
    const waiting = requestIdleCallback(() => void Promise.all([loadStream(), loadList()]))
    return () => cancelIdleCallback(waiting)
  }, [])

  const takeCapability = useEffectEvent(() => {
    if (!incomingCapability) return
    page.draft.addSkill(incomingCapability)
    onCapabilityConsumed()
    composer.current?.focus()
  })
  // Depends on the capability alone, so a render with new callbacks doesn't add the skill again.
  useEffect(() => takeCapability(), [incomingCapability])

  // Without the check of the history, the welcome would also stand there while messages load or
  // after loading has failed.
  const isEmpty = history === 'ready' && !hasMessages
  return (
    <FilePreviewLayout conversationKey={conversation}>
      {(openToolPreview) => (
        <section aria-label="工作对话" className={conversationCss.conversation} data-empty={isEmpty}>
          <ConversationViewport
            className={conversationCss.viewport}
            empty={isEmpty}
            followKey={`${conversation}/${questions}`}
          >
            {isEmpty && <Welcome title="今天想完成什么？" note="说出你的要求，做好的文件会在对话旁打开" />}
            {history === 'loading' && <ConversationSkeleton contentOnly />}
            {history === 'failed' && <HistoryFailure />}
            {hasMessages && (
              <Suspense fallback={<ConversationSkeleton contentOnly />}>
                <TaskMessages
                  key={conversation}
                  onOpenToolPreview={openToolPreview}
                  onRetry={isReturned ? retry : undefined}
                  scrollManagedByHost
                />
              </Suspense>
            )}
          </ConversationViewport>
          <div className={`${conversationCss.composer} ${conversationCss.column}`}>
            {hasMessages && (
              <Suspense>
                <FileShelf />
              </Suspense>
            )}
            <PaneBoundary shown={conversation}>
              <WorkComposer ref={composer} page={page} isFirst={isEmpty} onOpenCatalog={onOpenCatalog} />
            </PaneBoundary>
          </div>
          {isEmpty && (
            <div>
              <PaneBoundary>
                <Suspense>
                  <Suggestions onPick={(text, file) => composer.current?.fill(text, file)} />
                </Suspense>
              </PaneBoundary>
            </div>
          )}
        </section>
      )}
    </FilePreviewLayout>
  )
}

/** Follows the choice of the conversation while the page is there. */
function useOpenConversation(): void {
  // A layout effect starts the opening before the browser paints.
  useLayoutEffect(() => {
    void taskRuntime.open(String(getDefaultStore().get(currentChatId)))
    const end = onConversationChange(({ chatId, mode, newSession }) => {
      if (newSession) {
        taskRuntime.withdraw()
        putDraftsAway()
      }
      // A change to mode 'chat' opens nothing here, while a new session is handled above in either
      // mode.
      if (mode !== 'chat') void taskRuntime.open(String(chatId))
    })
    return () => {
      // The listener goes first, so that no later choice opens a conversation in the runtime after
      // it was cleared.
      end()
      taskRuntime.clear()
    }
  }, [])
}

function HistoryFailure() {
  // Reads the current conversation at the moment of the retry, not at the render.
  const retry = (): void => void taskRuntime.open(String(getDefaultStore().get(currentChatId)))
  // Always true, since this notice is mounted only while the history has failed.
  useRetryOnline(true, retry)
  return <StateNotice kind="failed" title={HISTORY_TEXT} action={{ label: '重试', onClick: retry }} />
}
