/*
 * Chooses the scripted answer to a message in the editor's chat. Samples are split once, when the
 * module loads, into a word and a source; a request is matched by its content, title and generated
 * article are filled in, and readSteps makes the steps. A request that matches nothing is answered
 * with a list of what it contained.
 */
import type { ChatCompletionRequest } from '../../../shared/service/editor'
import type { AnswerStep } from '../../answers/steps'
import { readSteps } from '../../answers/steps'
import { writeRecord } from '../documents/long'
import article from './article.txt'
import continued from './continued.txt'
import failure from './failure.txt'
import failureAtOnce from './failureAtOnce.txt'
import files from './files.txt'
import hostile from './hostile.txt'
import long from './long.txt'
import namedFirst from './namedFirst.txt'
import page from './page.txt'
import slow from './slow.txt'
import sources from './sources.txt'
import withoutFile from './withoutFile.txt'

/**
 * The order decides when several words occur in one message, so a word that contains another has
 * to stand before it.
 */
const SAMPLES = [
  article,
  namedFirst,
  continued,
  long,
  withoutFile,
  files,
  page,
  sources,
  slow,
  hostile,
  failure,
  failureAtOnce,
].map((text) => {
  // The whole rest of the first line is one word, blanks included, unlike the samples of tasks,
  // which list several.
  const [first = '', ...lines] = text.split('\n')
  return { word: first.replace('=== words ', ''), source: lines.join('\n') }
})

/** What is asked for, for each kind of answer. */
export const EDITOR_WORDS = SAMPLES.map(({ word }) => word)

/** The first sample whose word occurs in the question; what follows up to the next comma becomes the title. */
export function chooseEditorAnswer(request: Partial<ChatCompletionRequest>): AnswerStep[] {
  const { content = '' } = request
  const sample = SAMPLES.find(({ word }) => content.includes(word))
  if (!sample) return [{ kind: 'text', text: describe(request) }]
  const asked = content.replace(sample.word, '').replace(/\?speed=[\d.]+/, '')
  // Once the sample's word is gone, `，关于老桥，要短` loses its leading marks and 关于, and the title is
  // 老桥. If nothing is left, the fixed title is used.
  const title = /[^，。\n]*/.exec(asked.replace(/^[\s，,：:关于]+/, ''))?.[0].trim() || '老桥边的记录'
  // The title is given as a function, so a `$` in it has no special meaning. The number in
  // `{article:3}` is handed to writeRecord, and just the first such mark is replaced.
  const text = sample.source
    .replaceAll('{title}', () => title)
    .replace(/\{article:(\d+)\}/, (_all, blocks: string) => writeRecord(Number(blocks)))
  return readSteps(text)
}

/** Names what was received, so that one sees what is sent along. */
function describe({
  content,
  quote,
  instruction,
  fullText,
  capabilities,
  attachments,
  size,
}: Partial<ChatCompletionRequest>) {
  // The full text is told by its length, not repeated. Fields that are missing or empty show as
  // （空）.
  const rows = {
    问题: content,
    引用: quote,
    指令: instruction,
    全文: fullText && `${fullText.length} 个字符`,
    能力: capabilities?.join('、'),
    附件: attachments?.map(({ fileName }) => fileName).join('、'),
    尺寸: size,
  }
  const received = Object.entries(rows).map(([name, value]) => `- **${name}**：${value || '（空）'}`)
  return `这里没有为它准备回答。收到的是：\n\n${received.join('\n')}`
}
