import { endpoint, type Id } from './endpoint'

/** A question as it travels: form fields beyond these depend on what the question is about. */
export interface QuestionForm {
  chatId: Id
  text: string
  clientType: string
  /** JSON list of {fileName, fileUrl}. */
  fileList?: string
  /** JSON of {chatOption: {thinkPattern, routeVersion}}. */
  options?: string
  GtToken?: string
  [field: string]: unknown
}

/**
 * Answers that come as server-sent events instead of an envelope. Each event has a name and JSON data with `chatType`
 * "new_line", the ids of the answer and its time. A refusal is an HTTP failure.
 */
export const answerStreams = {
  ask: endpoint<{ body: QuestionForm }>('POST', 'zidezeze-chat/u/chat_message/chat', 'multipart'),
  /** Gives another answer to the question that `sid` answered. */
  askAgain: endpoint<{ body: QuestionForm & { sid: string } }>(
    'POST',
    'zidezeze-chat/u/chat_message/reAnswer',
    'multipart',
  ),
  /**
   * Answers about the web page at `url`, a mind map above all, in the older protocol: events without a name, whose data is
   * a piece of Markdown in Base64; then "<end>", then the answer's id with "<sid>" after it.
   */
  mindMap: endpoint<{ body: Omit<QuestionForm, 'clientType'> & { url: string } }>(
    'POST',
    'zidezeze-laptop/u/chat_message/summary-content-mind',
    'multipart',
  ),
  /** Returns to the running answer of a conversation: "recover", then everything again, numbered by `sequence`. */
  reconnect: endpoint<{ body: { chatId: Id } }>('POST', 'zidezeze-chat/u/chat_message/reconnect', 'multipart'),
  /** Answered in an envelope. */
  cancel: endpoint<{ body: { requestId: string } }>('POST', 'zidezeze-chat/u/chat_message/cancel'),
}
