import { collectAttachmentList } from '../attachments'
import type { ChatFileEntry, ChatQuestionRecord } from '../records'
import { type ReanswerQuestion, stripTurnIdentity } from '../turns'
import type { QuestionContext } from './questionContext'

export interface Pictures {
  /** Addresses joined by ",". */
  fileUrl?: string
  fileList?: ChatFileEntry[]
}

/** What the user asks, with all that goes along. Who makes a question gathers it; nobody looks anything up later. */
export interface Question extends QuestionContext {
  text: string
  quote?: string
  files?: ChatFileEntry[]
  pictures?: Pictures
  /** Name of the composer's capability; empty for a plain question. */
  capability?: string
  memory?: { remembers: boolean; task?: { taskType?: string; sceneId?: string; intent?: string } }
  switches?: { thinksDeeply: boolean; searches: boolean }
  /** The question was asked before. Its quote, files and pictures go along again. */
  again?: ReanswerQuestion
  /** The former question and its answer leave the conversation. */
  replaces?: boolean
  /** The conversation is called so from now on. Absent: its first question names it. Empty: it keeps its name. */
  conversationName?: string
  /** Told when it can't go and the reason isn't meant for users. */
  failure?: string
  /** Back into the draft or dialog from which it was taken, if it doesn't arrive. */
  giveBack?: () => void
  /** The draft from which it was taken, as that outlives its page. */
  forReload?: string
  /** Once it is on its way. `createdChatId`: the conversation that was created for it. */
  onSent?: (createdChatId?: number) => void
}

interface Surroundings {
  id: string
  now: number
  chatId: string
}

let newest = 0
/** The user may set the clock back: a newer question comes after the older ones all the same. */
const after = (now: number): number => (newest = Math.max(now, newest + 1))

/** The question as the conversation shows it. */
export function buildQuestion(asked: Question, { id, now, chatId }: Surroundings): ChatQuestionRecord {
  const { text, quote = '', capability = '', again, files = [], pictures = {}, character } = asked
  const own = again ? { fileUrl: again.imageUrl, fileList: again.question.imageFileList } : pictures
  const { fileUrl: url } = own
  const { slideTemplate, writing, deepReport, workflowOperation, pageAddress, conversationName, agent } = asked
  return {
    ...(again && stripTurnIdentity(again.question)),
    message: text,
    origin: 'req',
    conversationOrder: after(now),
    id,
    chatId,
    chatFileList: again?.question.chatFileList ?? files,
    quote: again ? again.question.quote : quote,
    resFunctionType: capability,
    workflowType: asked.workflowOperation ?? '',
    protocolType: 0,
    ...(url && { type: 1, url, imageFileList: copyOf(own) }),
    mathProcessOpen: false,
    ...(asked.plugins && { plugins: asked.plugins }),
    askedWith: {
      slideTemplate,
      writing,
      deepReport,
      workflowOperation,
      pageAddress,
      conversationName,
      personId: agent?.personId,
    },
    ...(character?.isGreeting && { isGreeting: true }),
  }
}

const copyOf = ({ fileUrl, fileList = [] }: Pictures): ChatFileEntry[] =>
  collectAttachmentList([...fileList, { fileUrl }]).map((picture) => ({ ...picture }))
