import { randomUUID } from 'node:crypto'
import type { StoryRole } from '../../shared/service/agents'
import type { Id } from '../../shared/service/endpoint'
import type { StoredFile } from '../../shared/service/files'
import type { PptGenerationParams } from '../../shared/service/slides'
import type { SkillSelection, TaskAttachment } from '../../shared/service/taskAssistant'
import type { Account } from '../account/accounts'
import type { AnswerRun } from '../answers/AnswerRun'
import type { AnswerStep } from '../answers/steps'
import type { LibraryFile } from '../files/library'
import { Refusal } from '../http/refusal'
import { keptMap, nextNumber } from '../keeping/kept'
import type { Discussion } from '../vedrix/discussions'

export interface Conversation {
  id: number
  name: string
  createdAt: number
  updatedAt: number
  /** Oldest first; the first one's id is the conversation's. */
  topics: Topic[]
  /** What it was started with, as the page said it. */
  start: Record<string, unknown>
  botId?: Id
  /** The AI character that it is held with. */
  personalityId?: string
  /** Code of the service that answers in it, chosen with a capability. */
  serviceType?: string
  /** As lists tell it: 1 for the branded writing feature. */
  specialType?: number
  /** Ids of its plugins. */
  plugins?: string[]
  /** It takes no more questions. */
  isClosed?: boolean
  /** Who plays in its picture books. */
  storyRoles?: StoryRole[]
  /** The outline of its slides; the last one counts. */
  slides?: PptGenerationParams
  /** What was said in the writing editor, where no answer has begun it. */
  discussion?: Discussion
}

export interface Topic {
  id: number
  /** The branch that is shown, oldest first. */
  turns: Turn[]
  /** Answers that were given another time, questions that were changed, and what followed them. */
  hidden: Turn[]
  /** Files that no question has been asked about yet. */
  files: LibraryFile[]
  /** A `CHAT_TYPE` number: what its files are used for. */
  businessType?: number
}

/** A question with its answer. */
export interface Turn {
  reqId: string
  requestId: string
  question: string
  files: StoredFile[]
  /** What went with a task. */
  attachments?: TaskAttachment[]
  skills?: SkillSelection[]
  /** Addresses of the pictures that were asked about, joined by commas. */
  pictures?: string
  askedAt: number
  answeredAt: number
  /** Empty until the answer has ended. */
  steps: AnswerStep[]
  run?: AnswerRun
  /** The same for all answers to one question. */
  questionId: string
  /** The turn before it in its branch. */
  previous?: Turn
  /** Whether it was asked and answered in the older protocol. */
  isOlder?: boolean
  /** The question of a plain conversation that led to the agent. */
  originId?: string
  /** A character speaks first: its greeting has no question. */
  isGreeting?: boolean
  isStopped?: boolean
  /** What a film is beside its steps, and how it was played. */
  film?: { type?: string; message?: string; thumbUrl?: string; url?: string }
  /** The picture of a picture book's page. */
  drawing?: string
  /** JSON of what an article was written from. */
  article?: string
  /** What the writing editor has made of the answer. */
  document?: { title: string; createTime: string }
  feedback?: 'like' | 'dislike'
  /** What was said about it in the writing editor. */
  discussion?: Discussion
}

export const NEW_NAME = '新对话'

const conversations = keptMap<string, Conversation[]>('conversations')

export const newId = () => nextNumber('conversation')

/** The account's conversations; an account that has none yet gets what `first` makes. */
export function conversationsOf(account: Account, first: () => Conversation[] = () => []): Conversation[] {
  const known = conversations.get(account.id)
  if (known) return known
  const made = first()
  conversations.set(account.id, made)
  return made
}

export function setConversations(account: Account, list: Conversation[]) {
  conversations.set(account.id, list)
}

export function makeConversation(name = NEW_NAME, at = Date.now()): Conversation {
  const id = newId()
  return { id, name, createdAt: at, updatedAt: at, topics: [makeTopic(id)], start: {} }
}

export const makeTopic = (id = newId()): Topic => ({ id, turns: [], hidden: [], files: [] })

export function makeTurn(question: string, steps: AnswerStep[], askedAt: number, answeredAt = askedAt): Turn {
  const ids = { reqId: randomUUID(), requestId: randomUUID(), questionId: randomUUID() }
  return { ...ids, question, files: [], askedAt, answeredAt, steps }
}

/** The conversation of an id, which may also be that of one of its topics. */
export function findConversation(list: Conversation[], id: string): Conversation {
  const found = list.find(({ topics }) => topics.some((topic) => String(topic.id) === id))
  if (!found) throw new Refusal('对话不存在或已被删除')
  return found
}

export const turnsOf = (conversation: Conversation) => conversation.topics.flatMap((topic) => topic.turns)
