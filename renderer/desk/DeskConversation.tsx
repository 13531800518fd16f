/*
 * Chooses what stands in the conversation area: a skeleton until the state is ready, a reader for
 * read-only records, otherwise the chat or the work page by mode. The chat page and the reader are
 * separate chunks behind Suspense, and the chat chunk is also fetched when the browser is idle.
 * Incoming questions and capabilities are handed down from the desk's state, and the pages'
 * callbacks set them back to null there.
 */
import { useAtom, useAtomValue } from 'jotai'
import { lazy, Suspense, useEffect } from 'react'
import { AnswerPlacesContext, ConversationSkeleton } from '../answers'
import type { Id } from '../../shared/service/endpoint'
import { type ChatWindowProps, newPromptAtom } from '../chat'
import { currentChatId, deskModeAtom } from '../conversationList'
import { WorkModePage } from '../work'
import css from './DeskMain.module.css'
import type { DeskState } from './deskState'
import type { WorkbenchDesk } from './WorkbenchDesk'

/**
 * Used by both the idle preload and the lazy component. A module is loaded once however often it
 * is imported, so the second call gets the same modules without fetching them again.
 */
const loadChat = () => Promise.all([import('../chat/ChatWindow'), import('./chatPlaces')])
const DeskChat = lazy(async () => {
  const [{ ChatWindow }, { chatPlaces }] = await loadChat()
  return { default: (props: ChatWindowProps) => <ChatWindow {...props} places={chatPlaces} /> }
})
/**
 * The reader and its places load side by side, and the component is built only when both are
 * there.
 */
const DeskReader = lazy(async () => {
  const [{ HistoryRecordReader }, { chatPlaces, MultiModeModal, PptOutlinePanel, ReaderActions }] = await Promise.all([
    import('../answers/reader/HistoryRecordReader'),
    import('./chatPlaces'),
  ])
  return {
    default: ({ chatId }: { chatId: Id }) => (
      <AnswerPlacesContext value={chatPlaces.answers}>
        <HistoryRecordReader
          chatId={chatId}
          note={
            <p role="note" className={css.notice}>
              此记录来自已停用的专用功能，仅支持查看。点击侧栏对话继续提问。
            </p>
          }
          Actions={ReaderActions}
          Silent={PptOutlinePanel}
        />
        <MultiModeModal />
      </AnswerPlacesContext>
    ),
  }
})

interface DeskConversationProps {
  desk: WorkbenchDesk
  state: DeskState
}

/** The open conversation in its mode. */
export function DeskConversation({ desk, state }: DeskConversationProps) {
  const mode = useAtomValue(deskModeAtom)
  const chatId = useAtomValue(currentChatId)
  useEffect(() => {
    // the desk opens in work mode; by the first click on the other one its page is there
    const waiting = requestIdleCallback(() => void loadChat())
    return () => cancelIdleCallback(waiting)
  }, [])

  if (!state.ready) return <ConversationSkeleton />
  // This comes before the mode check, so a read-only record opens in the reader in chat mode as
  // well as in work mode.
  if (state.readOnlyRecord) {
    return (
      <Suspense fallback={<ConversationSkeleton contentOnly />}>
        <DeskReader chatId={chatId} />
      </Suspense>
    )
  }
  // A new surfaceKey remounts the page and drops its local state; the work page below is keyed the
  // same way.
  if (mode === 'chat') return <Chat key={state.surfaceKey} desk={desk} state={state} />
  return (
    <WorkModePage
      key={state.surfaceKey}
      incomingCapability={state.incomingCapability}
      onCapabilityConsumed={() => desk.state.setState({ incomingCapability: null })}
      onOpenCatalog={(initialTab) => desk.openCatalog({ initialTab, entry: 'work_input' })}
      onConversationChanged={() => void desk.reloadHistory({ changed: true })}
    />
  )
}

function Chat({ desk, state }: DeskConversationProps) {
  // The prompt is kept in an atom, outside this component, so it survives a remount. The page
  // empties it through setParentPrompt. In createNewDialog an empty question without `ask` counts
  // as none and starts a new chat task, while `ask` alone goes to askAnew with ''.
  const [newPrompt, setNewPrompt] = useAtom(newPromptAtom)
  return (
    <Suspense fallback={<ConversationSkeleton />}>
      <DeskChat
        incomingQuestion={state.incomingQuestion}
        onIncomingConsumed={() => desk.state.setState({ incomingQuestion: null })}
        newPrompt={newPrompt}
        setParentPrompt={() => setNewPrompt('')}
        createNewDialog={(question, ask) =>
          question || ask ? desk.askAnew(question ?? '', ask) : desk.newTask('chat')
        }
      />
    </Suspense>
  )
}
