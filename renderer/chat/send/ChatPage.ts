import { writeQuestion } from '../composer'
import { ChatSession } from '../../conversation'
import type { ResumableAnswerStream } from '../../conversation'
import type { GeneralChatTelemetry } from '../../conversation'
import type { ChatWindowProps } from './chatWindowProps'
import type { PendingQuestion } from './newQuestion'

/** What the steps of a question share beside the conversation itself. One lives as long as the chat page is shown. */
export class ChatPage {
  readonly session = new ChatSession()
  /** Shown already, but not on its way to the service. */
  pending: PendingQuestion | undefined
  stream: ResumableAnswerStream | undefined
  /** The user stopped an answer whose stream wasn't there yet. */
  isStopWanted = false
  telemetry: GeneralChatTelemetry | undefined
  /** Of the composer; its value is the text of the next question. */
  input: HTMLTextAreaElement | null = null
  /** Questions of this page, for their temporary ids. */
  asked = 0

  constructor(
    /** As the desk last drew the page. */
    public desk: ChatWindowProps,
  ) {}

  follow(desk: ChatWindowProps): void {
    this.desk = desk
  }

  /**
   * Begins a send, a return to an answer, or nothing: whatever ran before is given up. The result tells as long as
   * nothing newer took its place.
   */
  supersede(): () => boolean {
    const { generations } = this.session
    const turn = ++generations.connection
    this.stream?.dispose()
    this.stream = undefined
    this.pending = undefined
    this.isStopWanted = false
    this.telemetry = undefined
    return () => turn === generations.connection
  }

  tellAnswerState(state: { loading?: boolean; complete?: boolean }): void {
    const { loading, complete } = state
    this.session.update(({ answerLoading, answerComplete }) => ({
      answerLoading: loading ?? answerLoading,
      answerComplete: complete ?? answerComplete,
    }))
  }

  /** The composer hands over its text area. */
  takeInput(input: HTMLTextAreaElement | null): void {
    this.input = input
  }

  /** The conversation list follows what happened here. */
  async refreshList(action?: string): Promise<void> {
    await this.desk.getDialogList(action).catch((error: unknown) => console.warn('The list was not loaded', error))
  }

  /** Gives a text back that didn't go, unless the user has begun another one. */
  returnToComposer(text: string): void {
    if (this.input && !this.input.value.trim()) writeQuestion(this.input, text)
  }
}
