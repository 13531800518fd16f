import {
  buildReanswerQuestion,
  type ChatAnswerRecord,
  type ChatQuestionRecord,
  type ChatState,
  firstText,
  type NewLineTurn,
  parseFields,
  type Question,
  type QuestionPlugins,
  gatherSettings,
} from '../conversation'
import { useNormalChatInfoStore } from '../conversationList'
import type { ChatPage } from './ChatPage'
import type { RetryMode } from './actions/RetryModeMenu'

/** Capabilities that the plain chat answers. The usual way of writing is none. */
const plain = new Set(['', 'usaul_write', 'answer_question', 'text_translation', 'image_generation'])
/** Of an article. */
const USUAL_WORDS = 2000

/** Agents for mathematics do so, too. */
const keepsAnswer = (capability: string, { agent, character }: Partial<Question>): boolean =>
  (plain.has(capability) && !agent && !character) || agent?.channel === 'o1Math'

/** Agents that answer once. */
const single = new Set(['wish', 'hiDream_video', 'hiDream_pic', 'politician'])
const MOST_VERSIONS = 10
/** The conversation belongs to branded writing, where only the first article can be had anew. */
const WRITING = 1

/**
 * Whether an answer of the older protocol can be had anew. Where another version takes its place, the service replaces
 * the newest answer of the newest topic, whichever one is meant.
 */
export function canReAnswer(state: ChatState, answer: ChatAnswerRecord, question: ChatQuestionRecord): boolean {
  const settings = gatherSettings()
  if (!answer.sid || keepsAnswer(firstText(question.resFunctionType), settings)) return true
  const { mergedList, turns, trees } = state
  const [newest] = mergedList
  const isNewest =
    newest === answer && (turns.at(-1)?.request?.conversationOrder ?? -1) < (newest.conversationOrder ?? 0)
  const isWriting = useNormalChatInfoStore.getState().normalChatInfo.specialType === WRITING
  return (
    isNewest &&
    Boolean(trees.at(-1)?.historyList.length) &&
    (answer.branchCount ?? 0) < MOST_VERSIONS &&
    !single.has(settings.agent?.channel ?? '') &&
    !(isWriting && mergedList.length > 2)
  )
}

/**
 * Asks a question again. In the plain chat that gives a new turn, elsewhere another version of the answer.
 * @param mode in place of what the user has set for all questions
 * @param isAnswered false: the question brought nothing, so the new one takes its place
 */
export function reAnswer(page: ChatPage, question: ChatQuestionRecord, isAnswered = true, mode?: RetryMode): void {
  const again = buildReanswerQuestion(question)
  const { requestFunctionType: asked } = again
  const switches = mode && { switches: { thinksDeeply: mode === 'deepThink', searches: true } }
  const settings = { ...gatherSettings(), ...switches }
  const capability = asked === 'usaul_write' ? '' : asked
  const { personId, ...askedWith } = question.askedWith ?? {}
  page.ask({
    ...settings,
    ...askedWith,
    // an answered question has named its conversation and taken its step
    ...(isAnswered && { conversationName: '', workflowOperation: undefined }),
    ...(settings.agent && { agent: { ...settings.agent, personId } }),
    ...(settings.plugins && { plugins: pluginsOf(question, settings.plugins) }),
    text: question.message,
    capability,
    again,
    replaces: !keepsAnswer(asked, settings) || !isAnswered,
  })
}

/** What was filled in for a question goes along again: it may never have arrived. */
function pluginsOf(question: ChatQuestionRecord, plugins: QuestionPlugins): QuestionPlugins {
  const { plugins: held } = question
  return {
    ...held,
    ...plugins,
    document: held?.document && { fileName: held.document.fileName }, // the conversation has it
    article: held?.article ?? articleOf(question),
  }
}

/** What an article was written from is stored with its question. */
function articleOf({ ocrResult }: ChatQuestionRecord): QuestionPlugins['article'] {
  const { title, content, fileId, category, style, expectWordNum } = parseFields(ocrResult) ?? {}
  if (!firstText(title, content)) return undefined
  return {
    title: firstText(title),
    content: firstText(content),
    fileId: firstText(fileId),
    category: firstText(category),
    style: firstText(style),
    expectWordNum: Number(expectWordNum ?? USUAL_WORDS),
  }
}

export function retryTurn(page: ChatPage, { request, response }: NewLineTurn, mode?: RetryMode): void {
  if (request) reAnswer(page, request, Boolean(response?.sid), mode)
}
