import { endpoint, type Id } from './endpoint'

export interface FeedbackReason {
  id: Id
  questionOptionCn: string
}

/** The service's account of one cited source; `type` is a `SearchTags` value. */
export interface SourceDetails {
  type: string
  url?: string
  /** `begin` and `end` in milliseconds. */
  chunk?: { begin: number; end: number; data: { content: string; highlight?: boolean }[] }
  [field: string]: unknown
}

export interface GreetingPeriod {
  /** "HH:MM" */
  beginTime: string
  endTime: string
  periodValues?: string[]
}

/** A problem found on a picture: corner coordinates in pixels, from x[0] to x[1] and from y[0] to y[3]. */
export interface MathProblemBlock {
  x: number[]
  y: number[]
}

export interface NewLineFeedback {
  operation: 'SET'
  status: 'CONVERSATION_CHAT_FEEDBACK_STATUS_LIKE' | 'CONVERSATION_CHAT_FEEDBACK_STATUS_DISLIKE'
  reason: string
  feedback: string
  chatId: number
  messageId: string
}

/** Like: `reason` holds the numbers of the chosen reasons. Dislike: `ids` the options, `reason` their texts. */
export interface AnswerFeedback {
  sid: string
  chatId: Id
  reason: string
  remark: string
  status: 1 | 2
  ids?: Id[]
}

export const answers = {
  followUpQuestions: endpoint<{ body: { query: string; content: string }; answer: { question: string }[] }>(
    'POST',
    'zidezeze-laptop/api/v3/recommendQues',
  ),
  /** The same for older answers. */
  questionsAfterOlderAnswer: endpoint<{
    body: { query: string; content: string }
    answer: { question: string; type: number }[]
  }>('POST', 'zidezeze/api/v3/recommendQues'),
  detectLanguage: endpoint<{ body: { text: string }; answer: { language: string } }>(
    'POST',
    'zidezeze-laptop/api/detect',
    'multipart',
  ),
  /** Whether the text may be sent. */
  inspect: endpoint<{ body: { text: string }; answer: boolean }>('POST', 'zidezeze/api/csend'),
  like: endpoint<{ body: AnswerFeedback }>('POST', 'zidezeze-laptop/u/feedback/judge'),
  dislike: endpoint<{ body: AnswerFeedback }>('POST', 'zidezeze-laptop/u/feedback/type/judge'),
  dislikeReasons: endpoint<{ query: { sid: string }; answer: FeedbackReason[] }>(
    'GET',
    'zidezeze-laptop/u/feedback/option',
  ),
  rateNewLine: endpoint<{ body: NewLineFeedback }>('POST', 'zidezeze-chat/u/chat-process/feedback'),
  source: endpoint<{
    body: { traceSource: string; reply: string; kickIdx: string; sid: string }
    answer: SourceDetails
  }>('POST', 'zidezeze-longcontext/web/trace/source'),
  /** A `code` other than 0 in the answer is an error of the run, not of the request. */
  runPython: endpoint<{
    body: { pythonCode: string; chatId: Id; sid: string }
    answer: { code: number; msg: string; [field: string]: unknown }
  }>('POST', 'zidezeze/code/python/run', 'multipart'),
  /** Tells the developer of a plugin that its run failed. */
  reportFailedRun: endpoint<{ body: { logId: string } }>('POST', 'zidezeze/u/bot/v2/errorFeedback'),
  /** Whether the notice about long use is due. */
  addictionNotice: endpoint<{ answer: boolean }>('GET', 'zidezeze-laptop/user/checkAddiction'),
  detectForTranslation: endpoint<{ query: { text: string }; answer: string }>('GET', 'zidezeze/trans_plugin/detect'),
  translate: endpoint<{ body: { chatId: Id; reqId: Id; from: string; to: string }; answer: { result: string } }>(
    'POST',
    'zidezeze/trans_plugin/trans_resp',
    'form',
  ),
  mathProblems: endpoint<{ body: { imageLink: string }; answer: { blockList?: MathProblemBlock[] } }>(
    'POST',
    'zidezeze-longcontext/o1/image/math/divide',
  ),
  /** Where the presenter of a film stands; `content` is its spoken text in Base64. */
  filmScene: endpoint<{ body: { content: string }; answer: string }>('POST', 'zidezeze-chat/u/vms/getScene'),
  /** Answers the address of a picture. */
  filmCover: endpoint<{
    body: { parameter: { ava: { desc: string }; bgi: { desc: string }; scene: string }; sid: string; chatId: Id }
    answer: string
  }>('POST', 'zidezeze-chat/u/vms/getThumbnail'),
  pictureExamples: endpoint<{ answer: { imageUrl: string; content: string }[] }>(
    'GET',
    'zidezeze/u/prompt/getImageList',
  ),
  /** Needs no sign-in. */
  greetings: endpoint<{ answer: { data?: GreetingPeriod[] } }>('GET', 'zidezeze/w/greeting/get'),
  deepReportExamples: endpoint<{ answer: { title: string; tag: string; text: string }[] }>(
    'GET',
    'zidezeze/u/prompt/deepReport',
  ),
  /** Deep reports that can be resumed. */
  unfinishedReports: endpoint<{ answer: { chatId: Id; ask: string }[] }>(
    'GET',
    'zidezeze-laptop/u/chat-process/recover/list',
  ),
}
