import {
  asFields,
  type Fields,
  findTurnAssistant,
  firstText,
  getStageIntro,
  isBlank,
  matchArtifactsToTools,
  mergeToolArtifacts,
  type TaskHelperMessage,
  type TaskMessageMetadata,
} from '../../conversation'
import type { TaskHelperEvent } from '../stream/taskEvents'
import { localId } from './localId'
import { sequenceOf } from './SeenEvents'

type TextField = 'content' | 'reasoning'

/** Writes what a stream tells into the messages of the newest turn. One for each stream. */
export class TurnWriter {
  /**
   * Texts of loaded messages as far as the stream has told them again: what is shown stays until the repetition has passed
   * it.
   */
  private readonly repeated = new Map<string, string>()

  /** A new list, in which only the messages that changed are new. */
  write(messages: readonly TaskHelperMessage[], events: readonly TaskHelperEvent[], now: number): TaskHelperMessage[] {
    const next = [...messages]
    for (const event of events) this.take(next, event)
    replaceLast(next, 'status', (status) => ({ ...status, metadata: timingSnapshot(status.metadata, now) }))
    return next
  }

  private take(messages: TaskHelperMessage[], event: TaskHelperEvent): void {
    if (event.type === 'user') takeQuestion(messages, event)
    else if (event.type === 'stage_intro') takeStage(messages, event)
    else if (event.type === 'assistant_content') this.takeText(messages, event, 'content', event.content ?? '')
    else if (event.type === 'assistant_reasoning') this.takeText(messages, event, 'reasoning', String(event.reasoning))
    else if (event.type === 'tool') takeTool(messages, event)
    else if (event.type === 'attachment' && event.attachments?.length)
      replaceLast(messages, 'user', (question) => ({ ...question, attachments: event.attachments }))
  }

  private takeText(messages: TaskHelperMessage[], event: TaskHelperEvent, field: TextField, text: string): void {
    const index = indexOfAnswer(messages, event.messageId)
    const answer = messages[index]!
    const known = answer[field] ?? ''
    const reasoningAfterContent = field === 'reasoning' && answer.content !== ''
    messages[index] = {
      ...answer,
      [field]: answer.metadata?.historyHydrated ? this.passed(`${answer.id}/${field}`, known, text) : known + text,
      streaming: true,
      metadata: {
        ...answer.metadata,
        ...withoutStage(event.metadata),
        ...(reasoningAfterContent && { reasoningAfterContent }),
      },
    }
  }

  private passed(place: string, known: string, text: string): string {
    const told = (this.repeated.get(place) ?? '') + text
    // else the stream goes on where the loaded text ends
    const isRepetition = known.startsWith(told) || told.startsWith(known)
    const shown = isRepetition ? (told.length > known.length ? told : known) : known + text
    this.repeated.set(place, isRepetition ? told : shown)
    return shown
  }
}

function replaceLast(
  messages: TaskHelperMessage[],
  role: TaskHelperMessage['role'],
  change: (message: TaskHelperMessage) => TaskHelperMessage,
): void {
  const index = messages.findLastIndex((message) => message.role === role)
  const message = messages[index]
  if (message) messages[index] = change(message)
}

const startOfTurn = (messages: readonly TaskHelperMessage[]): number =>
  messages.findLastIndex(({ role }) => role === 'user') + 1

/** What was said before something else began is complete. */
function closeTexts(messages: TaskHelperMessage[], except?: TaskHelperMessage): void {
  for (let index = startOfTurn(messages); index < messages.length; index++) {
    const message = messages[index]!
    if (message.role === 'assistant' && message.streaming && message !== except)
      messages[index] = { ...message, streaming: false }
  }
}

/** The place of the answer that the text belongs to; a new one begins where there is none. */
function indexOfAnswer(messages: TaskHelperMessage[], sourceMessageId = ''): number {
  const last = messages.at(-1)
  const known = sourceMessageId
    ? findTurnAssistant(messages, sourceMessageId).target
    : last?.role === 'assistant' && last.streaming
      ? last
      : undefined
  closeTexts(messages, known)
  if (known && known !== last && isBlank(known.content) && isBlank(known.reasoning)) {
    // only the title of its stage was there: what its tools did comes before its words
    messages.splice(messages.indexOf(known), 1)
    return messages.push(known) - 1
  }
  if (known) return messages.indexOf(known)
  const id = sourceMessageId ? `th_assistant_${sourceMessageId}` : localId('th')
  const metadata = sourceMessageId ? { sourceMessageId } : {}
  return messages.push({ id, role: 'assistant', content: '', streaming: true, metadata }) - 1
}

/** The service's word that it has the question. */
function takeQuestion(messages: TaskHelperMessage[], { messageId, chatId, metadata }: TaskHelperEvent): void {
  replaceLast(messages, 'user', (question) => ({
    ...question,
    metadata: {
      ...metadata,
      ...question.metadata,
      turnId: chatId ?? question.metadata?.turnId,
      ...(messageId && { sourceMessageId: messageId }),
    },
  }))
}

/** Every event of a stage repeats its title, and one that is told again may be older than what is known. */
function takeStage(messages: TaskHelperMessage[], { metadata, raw }: TaskHelperEvent): void {
  const intro = getStageIntro(metadata)
  // tools keep it themselves
  if (!intro || asFields(raw)?.type === 'tool') return
  const known = findTurnAssistant(messages, intro.messageId).target
  const knownIntro = getStageIntro(known?.metadata)
  const sequence = sequenceOf(metadata)
  if (knownIntro?.title === intro.title || (sequence ?? 0) < (known?.metadata?.stageIntroSequence ?? 0)) return
  const index = known ? messages.indexOf(known) : indexOfAnswer(messages, intro.messageId)
  const answer = messages[index]!
  const stage = { stage_intro: intro.title, stage_intro_message_id: intro.messageId, stageIntroSequence: sequence }
  messages[index] = { ...answer, metadata: { ...answer.metadata, ...stage } }
}

function withoutStage(metadata: Fields | undefined): Fields {
  const { stage_intro: _intro, stage_intro_message_id: _id, ...rest } = metadata ?? {}
  return rest
}

function takeTool(messages: TaskHelperMessage[], event: TaskHelperEvent): void {
  const { phase = 'start', content = '', toolCalls, raw } = event
  const toolCallId = firstText(event.toolCallId)
  const isStart = phase === 'start'
  const turn = messages.slice(startOfTurn(messages))
  const known = turn.find(({ tool }) => toolCallId && tool?.toolCallId === toolCallId)
  closeTexts(messages)
  if (known && isStart && known.tool?.phase === 'result') return
  const isError = isStart ? false : Boolean(event.isError)
  const message: TaskHelperMessage = {
    ...known,
    id: known?.id ?? (toolCallId ? `th_tool_${toolCallId}` : localId('th')),
    role: 'tool',
    content,
    streaming: isStart,
    error: isError,
    tool: {
      phase,
      toolName: firstText(event.toolName) || known?.tool?.toolName || 'Tool',
      toolCallId,
      toolCalls: toolCalls ?? known?.tool?.toolCalls,
      isError,
      raw: isStart ? raw : { ...asFields(known?.tool?.raw), ...asFields(raw) },
    },
    metadata: {
      ...known?.metadata,
      ...event.metadata,
      ...(isStart ? { toolInput: content } : { toolOutput: content }),
    },
  }
  if (known) messages[messages.indexOf(known)] = message
  else messages.push(message)
}

/** When the task began to be told, and when something came last. */
export function timingSnapshot(metadata: TaskMessageMetadata = {}, now: number): TaskMessageMetadata {
  const { startAtMs = now, firstFrameAtMs = now } = metadata
  return { ...metadata, hasSseFrame: true, startAtMs, firstFrameAtMs, lastFrameAtMs: now }
}

/** What a finished task has written belongs to the answer of its own turn, also where that has no words. */
export function withFiles(messages: readonly TaskHelperMessage[], payload: Fields): TaskHelperMessage[] {
  const start = startOfTurn(messages)
  const place = messages.findLastIndex(({ role }, index) => index >= start && role === 'assistant')
  const answer = messages[place] ?? { id: localId('th'), role: 'assistant', content: '' }
  const whole: TaskHelperMessage = {
    ...answer,
    artifacts: matchArtifactsToTools(payload, undefined, { requireToolArtifactMatch: true }),
    metadata: { ...answer.metadata, taskHelperConversationArtifacts: mergeToolArtifacts(payload) },
  }
  return place < 0 ? [...messages, whole] : messages.with(place, whole)
}
