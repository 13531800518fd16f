import type { ChatQuestionRecord, NewLineTurn } from '../../conversation'

export const QUICK_ACTIONS = { 'web-summary': '网页总结', 'web-mind-map': '生成脑图' } as const
export type QuickAction = keyof typeof QUICK_ACTIONS

export interface PanelState {
  /** Empty until something is asked. */
  chatId: string
  /** Oldest first; the last one may be running. */
  turns: NewLineTurn[]
  /** A question was accepted, and the service hasn't taken it yet. */
  loading: boolean
  /** No answer runs. */
  complete: boolean
  /** The service takes no more questions from this page. */
  locked: boolean
  /** The last one asked for; later questions go the same way. */
  quickAction: QuickAction | null
  /** Text from the page beside the panel, for the next question. */
  quote: string
}

export const emptyPanel = {
  chatId: '',
  turns: [],
  loading: false,
  complete: true,
  quickAction: null,
  quote: '',
} satisfies Omit<PanelState, 'locked'>

/** A question whose answer hasn't begun. */
export const newTurn = (request: ChatQuestionRecord): NewLineTurn => ({
  key: request.id ?? '',
  chatId: null,
  request,
  response: null,
  processItems: [],
  tools: [],
  reasoning: '',
  answer: '',
  donePayload: null,
  error: null,
  streaming: false,
  cancelled: false,
})
