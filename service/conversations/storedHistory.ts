import { statusOf } from '../files/library'
import { historyTrees, isRunning } from './history'
import { type Conversation, turnsOf } from './store'

const answers = new WeakMap<Conversation, { version: string; body: Buffer }>()

/** The envelope with a conversation's history. Megabytes take a while to write: they are kept until something changes. */
export function historyEnvelope(conversation: Conversation, origin: string): Buffer {
  const turns = turnsOf(conversation)
  const topics = conversation.topics.map((topic) => [topic.id, topic.hidden.length, topic.files.map(statusOf)])
  // what an answer consists of changes only while it runs
  const version = JSON.stringify([
    conversation.plugins,
    topics,
    turns.map(({ reqId, feedback, drawing, document }) => [reqId, feedback, drawing, document]),
  ])
  const known = answers.get(conversation)
  if (known?.version === version) return known.body

  const body = Buffer.from(JSON.stringify({ code: 0, desc: '', data: historyTrees(conversation, origin) }))
  if (!turns.some(isRunning)) answers.set(conversation, { version, body })
  return body
}
