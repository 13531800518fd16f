/*
 * Turns the steps of an answer into the round that the history shows. Texts are joined first, and
 * then title, article and the like are cut out from between their tags, while files, references
 * and search results come from blocks that hold JSON. The helpers are also used during streaming,
 * so that the stream and the history read an answer alike.
 */
import { randomUUID } from 'node:crypto'
import type {
  ChatCompletionRequest,
  ChatHistoryResponse,
  HistoryAttachment,
  HistoryChoice,
  ReferenceFile,
  StreamedFile,
} from '../../shared/service/editor'
import type { AnswerStep } from '../answers/steps'
import { sampleAddress } from '../files/samples'

/** A question in the editor with its answer, as the history tells it. */
export type Round = NonNullable<ChatHistoryResponse['historyList']>[number]

export const textOf = (steps: AnswerStep[]): string =>
  steps.map((step) => (step.kind === 'text' ? step.text : '')).join('')

/** What stands between two tags of an answer, if both are there. In code they are spoken about. */
export function between(text: string, tag: string): string | undefined {
  // Code is blanked by as many spaces as it had characters, so positions found here fit the
  // original text. In "`<title>` <title>A</title>" the first tag is blanked and the match is 17 to
  // 18, which cuts out "A".
  const withoutCode = text.replace(/```[^]*?```|`[^`\n]*`/g, (code) => ' '.repeat(code.length))
  // Reaches from the first opening tag to the last closing one. The "d" flag gives the positions;
  // cutting from the original text keeps the code inside an article.
  const found = new RegExp(`<${tag}>([^]*)</${tag}>`, 'd').exec(withoutCode)?.indices?.[1]
  return found && text.slice(...found)
}

/** What a block of an answer holds. */
export function blockOf<T>(steps: AnswerStep[], name: string): T | undefined {
  // Takes the first block of that name and parses it as JSON, so it doesn't suit blocks with plain
  // content, such as pictures.
  const block = steps.find((step) => step.kind === 'block' && step.name === name)
  return block?.kind === 'block' ? (JSON.parse(block.content) as T) : undefined
}

export const filesOf = (steps: AnswerStep[], origin: string): StreamedFile[] =>
  (blockOf<StreamedFile[]>(steps, 'files') ?? []).map((file) => ({
    ...file,
    fileId: `sample-${file.title}`,
    url: sampleAddress(origin, file.title),
  }))

export const referencesOf = (steps: AnswerStep[]) => blockOf<ReferenceFile[]>(steps, 'references')

/** @param fileId of the document that the answer has become */
export function writeRound(
  request: Partial<ChatCompletionRequest>,
  steps: AnswerStep[],
  { messageId = randomUUID(), fileId, origin, at = Date.now() }: RoundOptions,
): Round {
  const text = textOf(steps)
  const article = between(text, 'article')
  const files: HistoryAttachment[] = filesOf(steps, origin).map((file) => ({ ...file, fileName: file.title }))
  // Without a document id, or without the closing tag, the article stays in the message text
  // alone. An empty article still becomes a file.
  if (article !== undefined && fileId) {
    const title = between(text, 'title')
    const [start, summary] = [between(text, 'abstract') ?? between(text, 'start'), between(text, 'summary')]
    // last, since the editor opens the last one
    files.push({
      fileId,
      contentType: 'text/markdown',
      title,
      fileName: `${title}.md`,
      content: article,
      start,
      summary,
    })
  }
  const reasoning = steps.find((step) => step.kind === 'reasoning')
  // The first picture, if there is one, takes the place of the text as the content of the round.
  const picture = steps.flatMap((step) => (step.kind === 'block' && step.name === 'picture' ? step.content : []))[0]
  const searchResults = blockOf<unknown[]>(steps, 'sources')
  const choice: HistoryChoice = {
    content: { content: picture ?? text, contentType: 'text/markdown' },
    attachments: files,
    ...(reasoning && 'text' in reasoning && { thinking: { reason: reasoning.text, elapsedTime: 3_000 } }),
    ...(searchResults && { search: { elapsedTime: 1_200, searchResults } }),
  }
  const { content, quote, instruction, articleImageUrl, attachments = [] } = request
  const createTime = new Date(at).toISOString()
  return {
    question: { msgId: randomUUID(), content, quote, instruction, articleImageUrl, attachments, createTime },
    answer: [{ msgId: messageId, sid: messageId, model: MODELS[0], createTime, choices: [choice] }],
  }
}

/**
 * Without a messageId or a time, writeRound makes up a random id and takes the present moment.
 */
interface RoundOptions {
  messageId?: string
  fileId?: string
  origin: string
  at?: number
}

/** The third one doesn't tell its name. */
export const MODELS = ['Ondrel 写作', 'Ondrel 长文', undefined] as const
