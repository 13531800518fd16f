import { randomUUID } from 'node:crypto'
import type { Id } from '../../shared/service/endpoint'
import type { StoredFile } from '../../shared/service/files'
import type { Account } from '../account/accounts'
import type { AnswerRun } from '../answers/AnswerRun'
import type { AnswerStep } from '../answers/steps'
import { Refusal } from '../http/refusal'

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
}

export interface Topic {
  id: number
  turns: Turn[]
}

/** A question with its answer. */
export interface Turn {
  reqId: string
  requestId: string
  question: string
  files: StoredFile[]
  askedAt: number
  answeredAt: number
  /** Empty until the answer has ended. */
  steps: AnswerStep[]
  run?: AnswerRun
  /** Ids of the answers that this one replaced. */
  versions: string[]
  feedback?: 'like' | 'dislike'
}

export const NEW_NAME = '新对话'

const conversations = new Map<string, Conversation[]>()
let lastId = 1_000

export const newId = () => ++lastId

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

export function forgetConversations() {
  conversations.clear()
}

export function makeConversation(name = NEW_NAME, at = Date.now()): Conversation {
  const id = newId()
  return { id, name, createdAt: at, updatedAt: at, topics: [{ id, turns: [] }], start: {} }
}

export function makeTurn(question: string, steps: AnswerStep[], askedAt: number, answeredAt = askedAt): Turn {
  return { reqId: randomUUID(), requestId: randomUUID(), question, files: [], askedAt, answeredAt, steps, versions: [] }
}

/** The conversation of an id, which may also be that of one of its topics. */
export function findConversation(list: Conversation[], id: string): Conversation {
  const found = list.find(({ topics }) => topics.some((topic) => String(topic.id) === id))
  if (!found) throw new Refusal('对话不存在或已被删除')
  return found
}

export const turnsOf = (conversation: Conversation) => conversation.topics.flatMap((topic) => topic.turns)
