import { useAtom, useAtomValue } from 'jotai'
import { lazy, Suspense, useEffect } from 'react'
import { useDialogList } from '../conversationList'
import { WorkModePage } from '../work'
import { buttonsInfo } from '../conversation'
import { currentChatId, dialogListAtom, initChatFlag, mixedChatListAtom } from '../conversationList'
import { newPromptAtom } from '../chat'
import { useBotStore } from '../conversationList'
import { ConversationSkeleton } from '../conversation'
import { modeOf, refreshConversations } from '../conversationList'
import type { DeskState } from './deskState'
import type { WorkbenchDesk } from './WorkbenchDesk'

const loadChat = () => import('./DeskChat')
const DeskChat = lazy(async () => ({ default: (await loadChat()).DeskChat }))
const DeskReader = lazy(async () => ({ default: (await loadChat()).DeskReader }))

interface DeskConversationProps {
  desk: WorkbenchDesk
  state: DeskState
}

/** The open conversation in its mode. */
export function DeskConversation({ desk, state }: DeskConversationProps) {
  const mode = modeOf(useAtomValue(buttonsInfo))
  const chatId = useAtomValue(currentChatId)
  useEffect(() => {
    // the desk opens in work mode; by the first click on the other one its page is there
    const waiting = requestIdleCallback(() => void loadChat())
    return () => cancelIdleCallback(waiting)
  }, [])

  if (!state.ready) return <ConversationSkeleton />
  if (state.readOnlyRecord) {
    return (
      <Suspense fallback={<ConversationSkeleton contentOnly />}>
        <DeskReader chatId={chatId} />
      </Suspense>
    )
  }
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

const nothing = (): void => {}
const noPrompts: unknown[] = []

function Chat({ desk, state }: DeskConversationProps) {
  const clearFlag = useAtomValue(initChatFlag)
  const dialogList = useAtomValue(dialogListAtom)
  const [newPrompt, setNewPrompt] = useAtom(newPromptAtom)
  const mixedChatList = useAtomValue(mixedChatListAtom)
  const botDialogList = useBotStore((store) => store.botDialogList)
  const { getBotList, handleBotBtnClick, getPersonalityList, getNewChatList } = useDialogList()
  const refreshList = () => refreshConversations({ changed: true })

  return (
    <Suspense fallback={<ConversationSkeleton />}>
      <DeskChat
        workbench
        incomingQuestion={state.incomingQuestion}
        onIncomingConsumed={() => desk.state.setState({ incomingQuestion: null })}
        clearFlag={clearFlag}
        dialogList={dialogList}
        getDialogList={refreshList}
        onRename={refreshList}
        newPrompt={newPrompt}
        setParentPrompt={() => setNewPrompt('')}
        promptList={noPrompts}
        closeFeedbackFlag={false}
        createNewDialog={(question) => (question ? desk.askFromElsewhere(question) : desk.newTask('chat'))}
        handleBotBtnClick={handleBotBtnClick}
        getBotList={getBotList}
        botDialogList={botDialogList}
        getPersonalityList={getPersonalityList}
        getNewChatList={getNewChatList}
        mixedChatList={mixedChatList}
        uploadedFile={state.uploadedFile}
        openAiMarket={nothing}
        setPcBackground={nothing}
        backgroundColor="#fff"
      />
    </Suspense>
  )
}
