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

const chat = (name: string) => `zidezeze-chat/u/chat_message/${name}`
const longContext = (name: string) => `zidezeze-longcontext/u/chat_message/${name}`

/**
 * Further paths that questions go to, all answered in the older protocol (see `mindMap`). The form's fields differ from
 * one to the next.
 */
export const olderAnswerPaths = {
  chatFile: chat('file_chat'),
  chatFileAgain: chat('file_reAnswer'),
  mail: chat('mail_chat'),
  mailAgain: chat('mile_reAnswer'),
  interview: chat('interview_chat'),
  interviewAgain: chat('interview_reAnswer'),
  article: chat('strand_chat'),
  articleAgain: chat('strand_reAnswer'),
  translateText: chat('trans_text'),
  translatePicture: chat('trans_img'),
  person: chat('politician-chat'),
  siteAddress: chat('wtp/getUrl'),
  story: chat('story/chat'),
  storyAgain: chat('story/reAnswer'),
  picture: chat('hidream-chat'),
  slides: chat('pallora'),
  slidesAgain: chat('pallora_reanswer'),
  writing: chat('melvar'),
  writingAgain: chat('melvarReAnswer'),
  research: chat('searchChat'),
  researchAgain: chat('reAnswerSearchChat'),
  /** A character speaks first. */
  greet: chat('greet'),
  customAgent: longContext('cus/chat'),
  customAgentAgain: longContext('cus/reAnswer'),
  files: longContext('multi/web/chat'),
  filesAgain: longContext('multi/web/reAnswer'),
  /** Of the document agent. */
  documentAgain: longContext('web/chat/video/reAnswer'),
  /** Research reports come as JSON, an object a frame. */
  report: longContext('web/deep_report/chat'),
  /** A report that still runs, from its first frame. */
  reportAgain: longContext('web/deep_report/recover'),
} as const
