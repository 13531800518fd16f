/*
 * Answers questions in the older protocol, as text frames on an event stream. askOlder finds the
 * conversation, gathers what the new turn is about, lets answerOf choose the steps, begins a run
 * with them and follows it, while OlderFrames turns its events into frames. An unknown or closed
 * conversation is told by frames too, without a run. For addresses that both protocols share,
 * isOlderQuestion decides which one a call gets.
 */
import { randomUUID } from 'node:crypto'
import { answerStreams, olderAnswerPaths } from '../../shared/service/answerStreams'
import { agentOf, answersOf } from '../agents/agents'
import { characterAnswers } from '../agents/characters'
import { conversationNamed } from '../conversations/routes'
import { type Conversation, type Turn, turnsOf } from '../conversations/store'
import type { Call } from '../http/Call'
import { EventStream } from '../http/EventStream'
import { Refusal } from '../http/refusal'
import type { Route } from '../http/routes'
import { isTranslating, pluginAnswer, withTurnId } from '../plugins/answers'
import { isAboutSlides, slidesAnswer, slidesTurnId } from '../slides/answer'
import { outlinePage } from './aboutPages'
import { beginAnswer, follow } from './begin'
import { storedFields } from './blocks'
import { chooseLead, chooseOlderAnswer, readVersion } from './choose'
import { chooseFor } from './chooseFor'
import { describeCall } from './describeCall'
import { OlderFrames } from './OlderFrames'
import { cutIntoPieces } from './pieces'
import type { AnswerStep } from './steps'
import { streams } from './streams'

/** Code by which a page knows that a conversation is closed. */
const CLOSED = 20002
/** The frame that closes it. */
const FORBIDDEN = '<kx>'

/** Everything else is about an agent or a tool, whose answer tells what it was asked with. */
const ORDINARY = new Set<string>([
  answerStreams.ask.path,
  answerStreams.askAgain.path,
  answerStreams.mindMap.path,
  olderAnswerPaths.files,
  olderAnswerPaths.filesAgain,
  olderAnswerPaths.research,
  olderAnswerPaths.researchAgain,
])

export const olderStreamRoutes: Route[] = [
  { ...answerStreams.mindMap, answer: streams(askOlder) },
  ...Object.values(olderAnswerPaths).map((path): Route => ({ method: 'POST', path, answer: streams(askOlder) })),
]

/** Whether a question to an address of both protocols is answered in the older one. */
export function isOlderQuestion(call: Call): boolean {
  const conversation = conversationNamed(call, 'chatId')
  // A closed conversation belongs here because askOlder is what tells the page so, with its error
  // frame.
  if (conversation.isClosed || isTranslating(conversation)) return true
  const { chatOption } = JSON.parse(call.text('options') || '{}') as { chatOption?: { routeVersion?: string } }
  const text = call.text('text')
  // Only whether a sample exists matters here, so version 0 will do; answerOf looks it up again
  // with the real count.
  const sample = chooseOlderAnswer(text, 0, call.origin) ?? (agentOf(conversation) ? undefined : chooseLead(text, ''))
  // A missing option means the older protocol, and a sample that was found overrides even "v2".
  return chatOption?.routeVersion !== 'v2' || sample !== undefined
}

export async function askOlder(call: Call) {
  call.requireAccount()
  let conversation: Conversation
  try {
    conversation = conversationNamed(call, 'chatId')
  } catch (error) {
    // Only a refusal turns into a frame; other errors go on to the caller.
    if (!(error instanceof Refusal)) throw error
    return sendFrames(call, ['[belongerr]'])
  }
  if (conversation.isClosed)
    return sendFrames(call, ['[error]', JSON.stringify({ key: CLOSED, descr: '这个对话已经结束' }), '<end>'])

  const last = conversation.topics.at(-1)?.turns.at(-1)
  // A turn is replaced only if it is the last one and the call names its id. In other cases the
  // question counts as a new one, even at an address for answering again.
  const instead = /re_?answer/i.test(call.path) && last?.reqId === call.text('sid') ? last : undefined
  // The text of an option goes before all fields, even if it is empty. After it the first field
  // with a value wins, in the order of the list.
  const question =
    textOfOption(call.text('text')) ??
    ['text', 'ask', 'topic', 'fileName', 'title', 'content', 'textExpected']
      .map((name) => call.text(name))
      .find(Boolean) ??
    ''
  // A replaced turn hands on its files, and its question and pictures where the call brings none,
  // so it can be asked again by its id alone. Its questionId is kept unless the question was
  // edited.
  const about: Pick<Turn, 'question'> & Partial<Turn> = {
    question: question || (instead?.question ?? ''),
    isOlder: true,
    ...(isAboutSlides(call) && { reqId: slidesTurnId(randomUUID()) }),
    isGreeting: call.path === olderAnswerPaths.greet,
    pictures: pictureOf(call) || instead?.pictures,
    ...(instead && { files: instead.files }),
    ...(call.text('expectWordNum') && { article: JSON.stringify(call.record()) }),
    ...(instead && call.text('edit') !== 'true' && { questionId: instead.questionId }),
  }
  // The steps are chosen before the run begins, so the turns that answerOf counts don't include
  // the new one.
  const run = beginAnswer(conversation, about, await answerOf(call, conversation, about.question, instead), {
    instead,
    cut: (steps, id) => cutIntoPieces(withTurnId(steps, id), id),
  })
  const stream = new EventStream(call)
  const frames = new OlderFrames(run.ids.reqId, call.path !== answerStreams.mindMap.path)
  follow(run, stream, ({ event, data }) => {
    // The conversation closes when this frame goes by, not when the steps are chosen. Later calls
    // then end at the check for isClosed above.
    if (event === 'frame' && data.text === FORBIDDEN) conversation.isClosed = true
    for (const frame of frames.of(event, data)) stream.sendText(frame)
  })
}

/**
 * Tries the sources from the most particular to the most general, and the first that has an answer
 * wins: a page's outline, slides, a plugin, a sample, the agent's or character's own answers, a
 * lead. What remains goes to chooseFor on ordinary addresses and to describeCall on the others.
 */
async function answerOf(
  call: Call,
  conversation: Conversation,
  question: string,
  instead?: Turn,
): Promise<AnswerStep[]> {
  if (call.path === answerStreams.mindMap.path && question === '生成脑图') return outlinePage(call.text('url'))
  if (isAboutSlides(call)) return slidesAnswer(call, question)
  const before = conversation.topics.flatMap(({ turns, hidden }) => [...turns, ...hidden])
  // Hidden turns count as well. A question that stands in two earlier turns gets version 2.
  const version = before.filter((turn) => turn.question === question).length
  const sample = chooseOlderAnswer(question, version, call.origin)
  // The text of a stopped answer isn't handed to the plugin, just as if there were no former one.
  const former = instead && !instead.isStopped ? storedFields(instead.steps, call.origin).message : ''
  const ofPlugin = pluginAnswer(call, conversation, question, former)
  if (ofPlugin ?? sample) return ofPlugin ?? sample!
  const own = answersOf(conversation) ?? characterAnswers(conversation, call.path === olderAnswerPaths.greet)
  // Greetings aren't counted: after one greeting and two questions the version is 2.
  if (own) return readVersion(own, turnsOf(conversation).filter(({ isGreeting }) => !isGreeting).length, call.origin)
  const isOrdinary = ORDINARY.has(call.path) && !agentOf(conversation)
  const lead = isOrdinary && chooseLead(question, call.origin)
  if (lead) return lead
  // The addresses in fileUrl are counted as pictures; files can only come from the conversation's
  // last topic.
  return isOrdinary ? chooseFor(conversation, question, [], call.text('fileUrl')) : describeCall(call)
}

/** A résumé has an address, too. */
const pictureOf = (call: Call): string =>
  call.path === olderAnswerPaths.interview ? '' : call.text('fileUrl') || call.text('imgUrl')

/**
 * Sends a whole answer at once and ends the stream, without beginning a turn.
 */
function sendFrames(call: Call, frames: string[]) {
  const stream = new EventStream(call)
  for (const frame of frames) stream.sendText(frame)
  stream.end()
}

/** An option of a workflow comes as JSON. */
function textOfOption(text: string): string | undefined {
  // With undefined the caller goes on to the plain fields; JSON without a text has the same
  // effect.
  if (!text.startsWith('{')) return undefined
  try {
    return (JSON.parse(text) as { text?: string }).text
  } catch {
    // A question may simply begin with a brace, and is then taken as it stands.
    return undefined
  }
}
