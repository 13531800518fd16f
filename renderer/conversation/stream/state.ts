import { firstText, type Fields } from '../values'
import type { NewLineError, NewLineProcessItem, NewLineSession, NewLineStreamState } from './types'

export const createNewLineStreamState = (): NewLineStreamState => ({
  mode: 'pending',
  session: null,
  tools: [],
  processItems: [],
  answer: '',
  pendingAnswer: '',
  reasoning: '',
  done: false,
  cancelled: false,
  donePayload: null,
  error: null,
})

/** Values that are known stay; the data fills in what is missing. */
export function mergeNewLineSession(session: NewLineSession | null, data: Fields): NewLineSession | null {
  const names = ['reqId', 'requestId', 'conversationId', 'gatewayChatId', 'chatId', 'chat_id']
  if (names.every((name) => data[name] === undefined || data[name] === null)) return session
  const gatewayChatId = session?.gatewayChatId || firstText(data.gatewayChatId, data.chatId, data.chat_id)
  const reqId = firstText(data.reqId)
  return {
    sid: session?.sid || reqId,
    reqId: session?.reqId || reqId,
    requestId: session?.requestId || firstText(data.requestId),
    conversationId: session?.conversationId || firstText(data.conversationId).trim() || gatewayChatId,
    ...(gatewayChatId && { gatewayChatId }),
    chatType: 'new_line',
  }
}

/** Texts that follow each other as paragraphs. */
export const onNewLine = (before: string, text: string): string =>
  before && text ? `${before}\n${text}` : before + text

export const withStoppedTools = (state: NewLineStreamState): NewLineStreamState => ({
  ...state,
  tools: state.tools.map((tool) => (tool.streaming ? { ...tool, streaming: false } : tool)),
})

/** The process without the texts since the last tool step: they are the answer and would be shown twice. */
export function withoutAnswerTexts(items: NewLineProcessItem[]): NewLineProcessItem[] {
  const lastTool = items.findLastIndex(({ type }) => type === 'tool')
  return items.filter(({ type }, position) => position < lastTool || type !== 'message')
}

/** Ends the answer with what has arrived of it. */
export const settle = (state: NewLineStreamState): NewLineStreamState =>
  withStoppedTools({
    ...state,
    processItems: withoutAnswerTexts(state.processItems),
    answer: state.answer || state.pendingAnswer,
    pendingAnswer: '',
    done: true,
  })

export const cancelNewLineStream = (
  state: NewLineStreamState,
  donePayload: NewLineStreamState['donePayload'] = null,
): NewLineStreamState => ({ ...settle(state), cancelled: true, donePayload })

const connectionLost: NewLineError = {
  reason: 'transport_error',
  message: '网络连接异常，请稍后再试。',
  payload: {},
}

/** The connection is lost for good. Where nothing had arrived, the error stands in the answer's place. */
export function failNewLineTransport(state: NewLineStreamState, reason = connectionLost): NewLineStreamState {
  if (state.mode === 'legacy') return state
  const error = state.error ?? reason
  const ended = settle(state)
  return { ...ended, answer: ended.answer || error.message, error }
}
