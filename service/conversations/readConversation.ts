import { CHAT_TYPE } from '../../shared/files'
import { readSteps } from '../answers/steps'
import { toStoredFile } from '../files/library'
import { sampleFile } from '../files/samples'
import { addTurn } from './branches'
import { type Conversation, makeConversation, makeTopic, makeTurn, type Topic } from './store'

const MINUTE = 60_000
const MARK = /^=== (topic|bound|question|file|again)(?: (.*))?$/

/**
 * Reads a finished conversation of the older protocol: "=== topic", for each question "=== question TEXT" and the steps
 * of its answer, "=== again" before another answer to it. "=== file NAME" goes with the question, "=== bound NAME" lies
 * in the topic without one; both name files of `files/samples.ts`.
 */
export function readConversation(name: string, source: string, began: number, origin: string): Conversation {
  const conversation = makeConversation(name, began)
  conversation.topics = []
  let topic: Topic = makeTopic(conversation.id)
  let lines: string[] = []
  let at = began
  const finishAnswer = () => {
    const turn = topic.turns.at(-1)
    if (turn) turn.steps = readSteps(lines.join('\n'))
    lines = []
  }
  for (const line of source.split('\n')) {
    const [isMark, kind, text = ''] = MARK.exec(line) ?? []
    if (!isMark) {
      lines.push(line)
      continue
    }
    const last = topic.turns.at(-1)
    if (kind === 'file') {
      last?.files.push(toStoredFile(sampleFile(text, origin)))
      continue
    }
    if (kind === 'bound') {
      topic.files.push(sampleFile(text, origin))
      topic.businessType = CHAT_TYPE.MultiDocument
      continue
    }
    finishAnswer()
    at += MINUTE
    if (kind === 'question') addTurn(topic, { ...makeTurn(text, [], at), isOlder: true })
    else if (kind === 'again' && last) {
      const { question, questionId, files } = last
      addTurn(topic, { ...makeTurn(question, [], at), isOlder: true, questionId, files }, last)
    } else {
      if (conversation.topics.length > 0) topic = makeTopic()
      conversation.topics.push(topic)
    }
  }
  finishAnswer()
  conversation.updatedAt = at
  return conversation
}
