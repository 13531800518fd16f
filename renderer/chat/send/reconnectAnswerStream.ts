/*
 * Takes up an answer that was still running when the conversation was loaded. It claims the page,
 * shows a live turn at once, then opens a stream that reconnects instead of sending a form. When
 * the stream ends, the answer becomes a turn as usual, or, if no running answer was found, the
 * history is read again. After each wait isCurrent or the load's own count keeps an older return
 * from touching a newer question.
 */
import { popups } from '../../shell/popups'
import { getDesktopBusinessClientType } from '../../shell/statistics'
import { findChatHistoryDetail, flattenNewLineTurns, isReconnectAllowed } from '../../conversation'
import type { ChatQuestionRecord } from '../../conversation'
import { createNewLineStreamState, type NewLineStreamState, useChatStreamPhaseStore } from '../../conversation'
import type { ChatPage } from './ChatPage'
import { createAnswerStream, finishAnswer } from './createAnswerStream'
import { readHistory } from './readHistory'
import { requestHeaders } from './sendChatRequest'

/** Returns to the answer that the service is still giving in the conversation just loaded, if there is one. */
export async function reconnectAnswerStream(page: ChatPage): Promise<void> {
  const { session, desk } = page
  const { chatId, trees, turns } = session.state
  const phases = useChatStreamPhaseStore.getState()
  // The last tree still being answered, else the first; with no trees it is undefined.
  const running = trees.findLast(({ newHistory }) => newHistory?.chatting) ?? trees[0]
  const conversation = findChatHistoryDetail(chatId, desk.dialogList, desk.mixedChatList, running)
  // Tested before supersede, so a refused return leaves whatever runs on the page alone.
  if (!isReconnectAllowed({ chatId, conversation, runtimeChatId: phases.chatId, phase: phases.phase })) return

  const isCurrent = page.supersede()
  phases.begin(chatId, 'new_line')
  phases.setPhase('reconnecting', chatId)
  // Without a loaded question an empty one holds the place, since a live turn needs a request;
  // onRecover fills it in later.
  const request: ChatQuestionRecord = turns.at(-1)?.request ?? {
    origin: 'req',
    chatId,
    conversationOrder: Date.now(),
    message: '',
  }
  session.update({ live: { request, stream: createNewLineStreamState() }, pending: true })
  page.tellAnswerState({ loading: true, complete: false })
  try {
    const clientType = await getDesktopBusinessClientType()
    if (!isCurrent()) return
    const headers = requestHeaders(clientType)
    const stream = createAnswerStream(page, {
      chatId,
      isCurrent,
      headers,
      history: flattenNewLineTurns(turns),
      onTerminal: (state) => void finishReturn(page, state, isCurrent),
    })
    page.stream = stream
    // The user may have pressed stop while the client type was awaited, when there was no stream
    // to stop.
    if (page.isStopWanted) stream.stop().catch(() => void popups.message.error('停止失败，请重试'))
    stream.reconnect()
  } catch (error) {
    if (!isCurrent()) return
    console.warn('The running answer was not found again', error)
    // Detached, not ended: the answer may still be running at the service, and the failed history
    // makes the next question reload first.
    phases.setPhase('detached', chatId)
    session.update({
      live: null,
      pending: false,
      history: { loading: false, failed: true, error: '历史对话加载失败，请重试' },
    })
    page.tellAnswerState({ loading: false, complete: true })
  }
}

/** An answer that wasn't found may have ended meanwhile. Then the conversation has it. */
async function finishReturn(page: ChatPage, stream: NewLineStreamState, isCurrent: () => boolean): Promise<void> {
  const { session } = page
  // A session means the answer was found, and no error means a normal end; both finish the usual
  // way. Only an error without a session leads to another reading.
  if (stream.session || !stream.error) return finishAnswer(page, stream)
  const isShown = await readHistory(page).catch(() => false)
  if (!isCurrent()) return
  // Read from the session again, as readHistory has just replaced the trees.
  const isRunning = session.state.trees.some(({ newHistory }) => newHistory?.chatting)
  // If the reading failed or the answer still runs, the history can't stand in for it, and the
  // stream's error is reported. Otherwise the loaded turns already hold the answer, and adding the
  // live one would show it twice.
  if (!isShown || isRunning) return finishAnswer(page, stream)
  session.update({ live: null, pending: false })
  page.tellAnswerState({ loading: false, complete: true })
}
