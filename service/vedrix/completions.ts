/*
 * Picks the steps of an answer, plays them through an AnswerRun and turns the events of the run
 * into those that the editor reads. The round of the history is found or made first and gets its
 * answer in the callback of the run. EditorAnswer carries the id of the document between the two:
 * a "document" block sets it while the answer streams, and writeRound needs it later to attach the
 * article. Closing the stream cancels the run.
 */
import { randomUUID } from 'node:crypto'
import type { ChatCompletionRequest, ChatStreamEvent } from '../../shared/service/editor'
import { AnswerRun } from '../answers/AnswerRun'
import { follow } from '../answers/begin'
import { cutIntoPieces } from '../answers/pieces'
import type { AnswerStep } from '../answers/steps'
import { withNulls } from '../control/nulls'
import { drawPng } from '../files/drawPng'
import { keepObject } from '../files/objects'
import { addressOf } from '../files/storage'
import type { Call } from '../http/Call'
import { EventStream } from '../http/EventStream'
import { chooseEditorAnswer } from './answers'
import { currentOf, keepArticle, saveArticle } from './articles'
import { type Discussion, discussionOf, keepInChat } from './discussions'
import { between, filesOf, MODELS, referencesOf, type Round, textOf, writeRound } from './rounds'

/**
 * Read with modelSequence - 1, so that versions 1, 2 and 3 of a passage come after 2, 5 and 9
 * seconds instead of together.
 */
const REWRITE_SECONDS = [2, 5, 9]

/** Answers a question of the writing editor. Whoever stops listening ends it. */
export async function complete(call: Call): Promise<void> {
  const request = call.record() as Partial<ChatCompletionRequest>
  const { conversation, discussion } = discussionOf(call)
  // All three fields must be filled. A rewrite is neither looked up in the history nor added to
  // it; its round below is dropped after the run.
  const isRewrite = Boolean(request.modelSequence && request.instruction && request.quote)
  const steps = isRewrite
    ? rewrite(request)
    : request.instruction === 'AI生图'
      ? await drawPictures(call, request)
      : chooseEditorAnswer(request)

  const messageId = randomUUID()
  const answer = new EditorAnswer(call, discussion, messageId)
  const known = isRewrite ? undefined : findAsked(discussion, request)
  // A known round is the very object in the history, so its new answer takes the place of the old
  // one. For a new one, writeRound is called without steps just to shape the question.
  const round: Round = known ?? { ...writeRound(request, [], answer), answer: [] }
  if (!isRewrite && !known) discussion.rounds.push(round) // the history tells a question at once
  if (request.requestId) requestOf.set(round, request.requestId)
  const ids = { reqId: messageId, requestId: request.requestId ?? '', conversationId: String(request.chatId) }
  const run = new AnswerRun(ids, cutIntoPieces(steps, messageId), request.content ?? '', (given, isStopped) => {
    // A stopped run leaves the article as announce stored it, while the round below still records
    // what was given until then. Saving comes before keepInChat, which reads the title from the
    // article.
    if (!isStopped) answer.finish(given)
    // Only the answer is taken over. writeRound makes up a new question id and time at each call,
    // and the question must keep those it already has.
    round.answer = writeRound(request, given, answer).answer
    keepInChat(conversation, discussion, request.content)
  })
  const stream = new EventStream(call)
  // The sequence counts from 1 and the list from 0: sequence 2 reads MODELS[1], and without a
  // sequence the first name is used.
  const modelName = MODELS[(request.modelSequence ?? 1) - 1]
  follow(run, stream, ({ event, data }) => {
    // One event of the run can become none, one or two for the editor. It gets the steps given so
    // far and also the whole list, since titles and references are looked up ahead of the stream.
    for (const one of answer.eventsOf(event, data, run.steps, steps)) {
      const sent = { chatId: request.chatId, messageId, modelName, createdAt: Date.now(), ...one }
      stream.sendText(JSON.stringify(withNulls('ChatStreamEvent', sent)))
    }
  })
  stream.onClose(() => run.cancel())
}

/**
 * Kept beside the rounds, because the rounds themselves are sent as the history and have no place
 * for this id. Being weak, it doesn't hold on to rounds that are gone.
 */
const requestOf = new WeakMap<Round, string>()

/** A question that comes again, or is answered anew, stands in the history once. A page that was loaded since knows its text only. */
const findAsked = (
  { rounds }: Discussion,
  { requestId, flushMessage, content }: Partial<ChatCompletionRequest>,
): Round | undefined =>
  rounds.findLast((round) =>
    requestId ? requestOf.get(round) === requestId : flushMessage && round.question?.content === content,
  )

/** One answer on its way, and the document that it becomes. */
class EditorAnswer {
  /**
   * Unset until announce has named a document. The fields messageId, fileId and origin are named
   * as in RoundOptions, because complete hands this object to writeRound as its options.
   */
  fileId?: string
  readonly origin: string

  constructor(
    private readonly call: Call,
    private readonly discussion: Discussion,
    readonly messageId: string,
  ) {
    this.origin = call.origin
  }

  /** @param given so far, of all `steps` */
  eventsOf(event: string, data: Record<string, unknown>, given: AnswerStep[], steps: AnswerStep[]): ChatStreamEvent[] {
    switch (event) {
      case 'reasoning':
        return [{ event: 'thinking', thinking: String(data.content) }]
      case 'message':
        return [{ event: 'message', content: (data.message as { content: string }).content }]
      case 'block':
        // The content of a picture block is the plain address, not JSON, and goes out as the text
        // of the message; writeRound stores it the same way.
        if (data.name === 'picture') return [{ event: 'message', content: String(data.content) }]
        return data.name === 'document' ? [this.announce(String(data.content), given, steps)] : []
      case 'error':
        return [{ event: 'error', errorMsg: String(data.message) }]
      case 'done': {
        const files = filesOf(steps, this.origin)
        return [
          { event: 'message_end' },
          { event: 'terminate', ...(files.length > 0 && { files }), referenceFiles: referencesOf(steps) },
        ]
      }
      default:
        return []
    }
  }

  /** Names the document; what has been written by then is stored in it. */
  private announce(options: string, given: AnswerStep[], steps: AnswerStep[]): ChatStreamEvent {
    const { discussion } = this
    const { isOpen } = JSON.parse(options) as { isOpen?: boolean }
    // Only a block that says isOpen, in a discussion that has an article, goes on with that
    // article. Otherwise a new one takes its place and inherits its turn, which keeps it tied to
    // the same answer in the chat.
    if (!isOpen || !discussion.article) {
      // The title comes from all steps, so it is known even if its text hasn't been streamed; the
      // article comes from the given ones and is empty while its closing tag is missing.
      const title = between(textOf(steps), 'title') ?? ''
      const text = between(textOf(given), 'article') ?? ''
      const version = { title, content: text, at: Date.now() }
      discussion.article = keepArticle(this.call.requireAccount(), [version], discussion.article?.turn)
    }
    // Must be set before finish, which ignores an article whose id isn't the one named here.
    this.fileId = discussion.article.fileId
    this.finish(given)
    const { title } = currentOf(discussion.article)
    return { event: 'file', files: [{ fileId: this.fileId, title, contentType: 'text/markdown' }] }
  }

  /** Stores the article once it is whole. */
  finish(given: AnswerStep[]) {
    const { article } = this.discussion
    const content = between(textOf(given), 'article')
    // Nothing is saved if this answer named no document, if the discussion has moved on to another
    // one, or if the closing tag hasn't come. An empty article does count as whole, since only
    // undefined is turned away.
    if (!article || article.fileId !== this.fileId || content === undefined) return
    saveArticle(article, { title: between(textOf(given), 'title') ?? '', content })
  }
}

/** Three versions of a passage; each begins with its first words, so that a mix-up shows. */
function rewrite({ quote = '', instruction = '', modelSequence = 1 }: Partial<ChatCompletionRequest>): AnswerStep[] {
  const wait: AnswerStep = { kind: 'block', name: 'wait', content: '{}', seconds: REWRITE_SECONDS[modelSequence - 1] }
  // Only the second version fails, and after its usual wait, so the other two still arrive beside
  // it.
  if (quote.includes('失败') && modelSequence === 2)
    return [wait, { kind: 'failure', reason: 'broken', message: '这个版本没能写完' }]
  const text = `${quote.slice(0, 12)}……这是第 ${modelSequence} 个“${instruction}”的版本：${quote.slice(0, 200)}`
  return [wait, { kind: 'text', text }]
}

async function drawPictures(call: Call, { content = '', size = '', articleImageUrl }: Partial<ChatCompletionRequest>) {
  // "1280x720" gives 1280 and 720. An empty size splits into one empty string, whose 0 becomes
  // undefined, so both sides fall back to 1024, as does a side that isn't a number.
  const [width = 1024, height = 1024] = size.split('x').map((side) => Number(side) || undefined)
  const seconds = content.includes('慢慢画') ? 40 : 5
  const count = content.includes('两张') ? 2 : 1
  const steps: AnswerStep[] = []
  for (let index = 0; index < count; index++) {
    const name = `drawn-${randomUUID()}.png`
    // Stored before the step exists, so its address can be fetched once it is streamed. Each side
    // is capped at 2048, whatever size was asked for.
    await keepObject(name, [drawPng(Math.min(width, 2_048), Math.min(height, 2_048), 0, Boolean(articleImageUrl))])
    // The first picture takes 5 or 40 seconds and a second one 1 more. These are waits of the
    // stream; the drawing is over before it begins.
    steps.push({ kind: 'block', name: 'picture', content: addressOf(call.origin, name), seconds: index ? 1 : seconds })
  }
  return steps
}
