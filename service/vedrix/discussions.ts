import type { ChatHistoryResponse } from '../../shared/service/editor'
import { isReport } from '../reports/steps'
import { storedFields } from '../answers/blocks'
import { listOf } from '../conversations/routes'
import { type Conversation, findConversation, type Turn } from '../conversations/store'
import type { Call } from '../http/Call'
import { type Article, currentOf, keepArticle, type StoredVersion } from './articles'
import { writeDocumentFor } from './documents'

type Round = NonNullable<ChatHistoryResponse['historyList']>[number]

/** What was said in the editor about one answer of a conversation, beginning with that answer. */
interface Discussion {
  article: Article
  rounds: Round[]
}

const discussions = new WeakMap<Turn, Discussion>()

/** An answer becomes a document when the editor first asks for it. */
export function discussionOf(call: Call): { conversation: Conversation; discussion?: Discussion } {
  const account = call.requireAccount()
  const conversation = findConversation(listOf(call), call.text('chatId'))
  const turns = conversation.topics.flatMap(({ turns: shown, hidden }) => [...hidden, ...shown])
  const turn = call.text('sid') ? turns.find(({ reqId }) => reqId === call.text('sid')) : turns.at(-1)
  if (!turn) return { conversation }
  let discussion = discussions.get(turn)
  if (!discussion) {
    const versions = writeDocumentFor(turn.question, call.origin) ?? [documentFrom(turn, call.origin)]
    const article = keepArticle(account, versions, turn)
    discussion = { article, rounds: [firstRound(turn, article, textOf(turn, call.origin))] }
    discussions.set(turn, discussion)
  }
  return { conversation, discussion }
}

/** Titled by the heading that it begins with, else by its first one, else by the question. */
function documentFrom(turn: Turn, origin: string): StoredVersion {
  const text = textOf(turn, origin).trim()
  const [line = '', heading] = /^#+ +(.+)$/m.exec(text) ?? []
  const content = heading && text.startsWith(line) ? text.slice(line.length).trim() : text
  return { title: (heading ?? turn.question).replace(/[*`_]/g, '').trim(), content, at: turn.answeredAt }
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
