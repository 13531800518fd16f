import { configuration } from '../../shell/configuration'
import { popups } from '../../shell/popups'
import { localeConfig } from '../../shell/texts'
import { persistedLocale } from '../../shell/texts/locale'
import { flattenNewLineTurns, mergePendingRequest } from '../../conversation'
import type { ChatRecord } from '../../conversation'
import { type NewLineStreamState, ResumableAnswerStream, useChatStreamPhaseStore } from '../../conversation'
import type { ChatPage } from './ChatPage'
import { finishTurn } from './finishTurn'

const FRAME_MS = 16

interface AnswerOwner {
  chatId: string
  isCurrent: () => boolean
  headers: Record<string, string>
  /** The conversation's earlier questions and answers. */
  history: ChatRecord[]
  onOpen?: () => void
  /** In place of the usual end. */
  onTerminal?: (stream: NewLineStreamState) => void
}

/** The stream of one answer, which shows itself in the page's conversation. */
export function createAnswerStream(page: ChatPage, owner: AnswerOwner): ResumableAnswerStream {
  const { chatId, isCurrent, headers, history, onOpen, onTerminal } = owner
  const { session, telemetry } = page
  const phases = useChatStreamPhaseStore.getState()

  const showState = (stream: NewLineStreamState): void => {
    const { live } = session.state
    if (stream.mode !== 'new_line' || !live) return
    if (useChatStreamPhaseStore.getState().protocol !== 'new_line') phases.confirmProtocol('new_line', chatId)
    telemetry?.actual('v2')
    const reqId = stream.historyTurnKey || stream.session?.reqId
    const request = !reqId || live.request.reqId === reqId ? live.request : { ...live.request, reqId }
    session.update({ live: { request, stream } })
  }

  let latest: NewLineStreamState | undefined
  /** Pieces come faster than the screen draws: only the latest of a frame's time is shown. */
  const showOncePerFrame = (stream: NewLineStreamState): void => {
    const isPlanned = latest !== undefined
    latest = stream
    const show = (): void => {
      if (latest && isCurrent()) showState(latest)
      latest = undefined
    }
    if (stream.done) show()
    else if (!isPlanned) setTimeout(show, FRAME_MS) // a hidden page gets no animation frames
  }

  return new ResumableAnswerStream({
    chatId,
    baseUrl: configuration.serviceOrigin,
    current: isCurrent,
    headers,
    history,
    onOpen,
    onRecover: (recovered) => {
      const { requestItem } = mergePendingRequest(flattenNewLineTurns(session.state.turns), recovered)
      session.update(({ live }) => {
        if (!live) return {}
        const { id } = live.request // drawn anew, the question would flicker
        return { live: { ...live, request: { ...live.request, ...requestItem, id } } }
      })
    },
    onLegacyFrame: () => endUnreadableAnswer(page),
    onCancelError: () => void popups.message.error('停止失败，请重试'),
    onPhase: (phase) => {
      phases.setPhase(phase, chatId)
      // other windows go on waiting: the answer isn't complete
      if (phase === 'streaming') session.update({ answerLoading: false })
    },
    onState: showOncePerFrame,
    onTerminal: onTerminal ?? ((stream) => finishAnswer(page, stream)),
  })
}

/**
 * Answers of the older protocol aren't read here yet. The service keeps them: opened again, the conversation has them.
 */
function endUnreadableAnswer(page: ChatPage): void {
  const { session } = page
  page.supersede()
  useChatStreamPhaseStore.getState().reset()
  session.update(({ live, mergedList }) => ({
    mergedList: live ? [live.request, ...mergedList] : mergedList,
    live: null,
    pending: false,
    error: localeConfig[persistedLocale].networkError,
  }))
  page.tellAnswerState({ loading: false, complete: true })
}

/** The answer becomes one of the conversation's turns. */
export function finishAnswer(page: ChatPage, stream: NewLineStreamState): void {
  const { session, telemetry } = page
  const { cancelled, error, answer } = stream
  session.update(({ turns, live }) => ({
    turns: live ? finishTurn(turns, live.request, stream) : turns,
    live: null,
    pending: false,
  }))
  page.tellAnswerState({ loading: false, complete: true })
  const { conversationId, sid, requestId } = stream.session ?? {}
  if (cancelled) telemetry?.cancel()
  else if (error) telemetry?.error(error.reason)
  else if (answer.trim()) telemetry?.success({ chatId: conversationId, sid: sid || requestId })
}
