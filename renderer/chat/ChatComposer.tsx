/*
 * Reads what the composer needs from the page's session and hands it to AskWindow, together with
 * callbacks that lead back to the page. A question goes out through handleSendBtnClick, while
 * takeComposer gives the page the text area and the send function that its writePrompt and
 * sendDraft use.
 */
import { useAtomValue } from 'jotai'
import { useChat, storyRolesAtom } from '../conversation'
import { useBotStore } from '../conversationList'
import { AskWindow } from './composer'
import type { ChatPage } from './ChatPage'
import { handOnDraft } from './handOnDraft'
import { handleSendBtnClick } from './handleSendBtnClick'
import { drawHistoryLine } from './newTopic'
import { refusalsWith } from './refusals'
import { whenLoaded } from './whenLoaded'

/** The composer with what it must know of the conversation. */
export function ChatComposer({ page }: { page: ChatPage }) {
  const { session } = page
  const isComplete = useChat(session, (state) => state.answerComplete)
  const isPending = useChat(session, (state) => state.pending)
  const isEnabled = useChat(session, (state) => state.enabled)
  const mergedList = useChat(session, (state) => state.mergedList)
  // A history that failed counts as loading too, so the composer is told the same whether the
  // conversation is on its way or couldn't be got.
  const isLoading = useChat(session, ({ history }) => history.loading || history.failed)
  const roles = useAtomValue(storyRolesAtom)
  // Roles matter for a picture book alone: startCreateFlag is false while the channel is
  // pictureBook and roles is empty, and true for other channels.
  const isBook = useBotStore(({ botDetailInfo }) => botDetailInfo?.channel === 'pictureBook')
  const hasTurns = useChat(session, (state) => state.turns.length > 0)
  return (
    <AskWindow
      places={page.desk.places?.composer}
      conversationStarted={hasTurns || mergedList.length > 0 || isPending || !isComplete}
      isAnswerComplete={isComplete}
      isLoading={isLoading}
      allowPendingStop={isPending}
      startCreateFlag={!isBook || roles.length > 0}
      dialogEnable={Number(isEnabled)}
      mergedList={mergedList}
      onAskRef={(input, _voice, send) => page.takeComposer(input, send)}
      whenLoaded={() => whenLoaded(page.session)}
      refusal={(draft, text) => draft.refusal(refusalsWith(page.desk.places?.refusals), session.state, text)}
      handleSendBtnClick={(question) => handleSendBtnClick(page, question)}
      handleRecoverBySendMsg={(text) => handOnDraft(page, text)}
      drawHistoryLine={() => drawHistoryLine(page)}
      stopAnswer={() => page.conversation.stop()}
    />
  )
}
