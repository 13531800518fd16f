import { asLocalTime } from '../conversations/localTime'
import { isReport } from '../reports/steps'
import { storedFields } from '../answers/blocks'
import { listOf } from '../conversations/routes'
import { type Conversation, findConversation, makeTurn, type Turn } from '../conversations/store'
import type { Call } from '../http/Call'
import { type Article, currentOf, keepArticle, type StoredVersion } from './articles'
import { writeDocumentFor } from './documents'
import { readBaseParam } from './identity'
import type { Round } from './rounds'
import { SAMPLE_CONVERSATION, writeManyRounds, writeSampleRounds } from './sampleRounds'

/** What was said in the editor about one answer of a conversation, beginning with that answer. */
export interface Discussion {
  /** The newest document. */
  article?: Article
  rounds: Round[]
}

/** Which answer the call is about. An answer becomes a document when the editor first asks for it. */
export function discussionOf(call: Call): { conversation: Conversation; discussion: Discussion } {
  const conversation = findConversation(listOf(call), call.text('chatId'))
  const turns = conversation.topics.flatMap(({ turns: shown, hidden }) => [...hidden, ...shown])
  const sid = call.text('sid') || sidOf(call)
  const turn = sid ? turns.find(({ reqId }) => reqId === sid) : turns.at(-1)
  const about = turn ?? conversation
  const discussion = (about.discussion ??= turn ? beginDiscussion(call, turn) : { rounds: [] })
  return { conversation, discussion }
}

/** A conversation that began in the editor has an answer in the chat, too, from which its document opens. */
export function keepInChat(conversation: Conversation, discussion: Discussion, question = '') {
  const topic = conversation.topics.at(-1)
  const { article } = discussion
  if (!topic || !article || article.turn || conversation.discussion !== discussion) return
  const { title, at } = currentOf(article)
  const turn = makeTurn(question, [{ kind: 'text', text: `《${title}》写好了，放在文档编辑器里。` }], at)
  Object.assign(turn, { isOlder: true, document: { title, createTime: asLocalTime(at) } })
  article.turn = turn
  topic.turns.push(turn)
  turn.discussion = discussion
}

function sidOf({ request }: Call): string {
  const baseParam = readBaseParam(request.headers)
  const sid = typeof baseParam === 'object' && baseParam.fields.sid
  return typeof sid === 'string' ? sid : ''
}

function beginDiscussion(call: Call, turn: Turn): Discussion {
  const { origin } = call
  const versions = writeDocumentFor(turn.question, origin) ?? [documentFrom(turn, origin)]
  const article = keepArticle(call.requireAccount(), versions, turn)
  const first = firstRound(turn, article, textOf(turn, origin))
  if (!turn.question.includes(SAMPLE_CONVERSATION)) return { article, rounds: [first] }
  const [, count] = /(\d+) 条/.exec(turn.question) ?? []
  const samples = count
    ? writeManyRounds(Number(count), article.fileId, origin)
    : writeSampleRounds(article.fileId, origin)
  return { article, rounds: [first, ...samples] }
}

/** Titled by the heading that it begins with, else by its first one, else by the question's first line. */
function documentFrom(turn: Turn, origin: string): StoredVersion {
  const text = textOf(turn, origin).trim()
  const [line = '', heading] = /^#+ +(.+)$/m.exec(text) ?? []
  const content = heading && text.startsWith(line) ? text.slice(line.length).trim() : text
  // a single star means itself, as in 10*15*20, and the question isn't Markdown at all
  const title = heading?.replace(/(?<!\*)\*\*([^*]+)\*\*|`/g, '$1') ?? turn.question.trim().split('\n', 1)[0]!
  return { title: title.trim(), content, at: turn.answeredAt }
}

function textOf({ steps }: Turn, origin: string): string {
  const pieces = steps.flatMap((step) => (isReport(step) ? (step.frame.data as ReportText).content?.content : []))
  return pieces.length > 0 ? pieces.join('') : storedFields(steps, origin).message
}
interface ReportText {
  content?: { content: string }
}

function firstRound(turn: Turn, { fileId, ...article }: Article, message: string): Round {
  const { title, content } = currentOf({ fileId, ...article })
  const createTime = new Date(turn.answeredAt).toISOString()
  return {
    question: { msgId: turn.questionId, content: turn.question, createTime: new Date(turn.askedAt).toISOString() },
    answer: [
      {
        msgId: turn.reqId,
        sid: turn.reqId,
        createTime,
        choices: [
          {
            content: { content: message, contentType: 'text/plain' },
            attachments: [{ fileId, contentType: 'text/markdown', title, fileName: `${title}.md`, content }],
          },
        ],
      },
    ],
  }
}
