import type { ChatDraft, ChatRecord, Question } from '../../conversation'
import type { VoiceInput } from '../../speech'
import type { ComposerPlaces } from './places'

/**
 * Asks a question. Answers as soon as the page's own checks are through: true
 * when the question was accepted. Only then does the composer empty itself, so a refused text stays for another try.
 */
export type SendQuestion = (question: Question) => boolean | Promise<boolean>

export interface AskWindowProps {
  /** False: a new conversation. */
  conversationStarted?: boolean
  handleSendBtnClick: SendQuestion
  /** Why the page wouldn't take the draft, by the same rules: undefined when it would, empty when the user sees why. */
  refusal?: (draft: ChatDraft, text: string) => string | undefined
  /** Settled once what was said before is there, or didn't come: a question waits for it. */
  whenLoaded?: () => Promise<void>
  isAnswerComplete: boolean
  /** What was said before, and with what, isn't known yet. */
  isLoading?: boolean
  /** A question was accepted and its answer hasn't begun. The button then stops it. */
  allowPendingStop?: boolean
  /** Must put the text of a question back (`writeQuestion`) that it stopped before it was sent. */
  stopAnswer: () => void
  /** 0: the conversation takes no questions; they go to `handleRecoverBySendMsg`, which takes the whole draft along. */
  dialogEnable?: number
  handleRecoverBySendMsg: (text: string) => void
  /**
   * Hands over the text area, whose value is the text of the question, and the voice input when there is one. Change the
   * text with `writeQuestion`. The height follows the text by itself. `send` does what the button does.
   */
  onAskRef?: (input: HTMLTextAreaElement | null, voice: VoiceInput | null, send: () => void) => void
  /** Newest first. */
  mergedList: ChatRecord[]
  /** False: an agent that makes picture books waits for the choice of its roles. */
  startCreateFlag?: boolean

  places?: ComposerPlaces
  /** Begins a new topic in the conversation. */
  drawHistoryLine?: () => void | Promise<void>
}

export const isAnswering = ({ isAnswerComplete, allowPendingStop }: AskWindowProps): boolean =>
  !isAnswerComplete || Boolean(allowPendingStop)
