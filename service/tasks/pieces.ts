import { cutText, type Piece } from '../answers/pieces'
import type { AnswerStep } from '../answers/steps'
import { asText } from '../conversations/history'
import { placeSteps, stageFields, type TaskStep } from './messages'

/** One event of a task stream, as its data travels. */
export interface TaskFrame {
  type: string
  data: Record<string, unknown>
}

/** A task takes its time: so many times as long as an answer in a chat. */
const PATIENCE = 2
const TOKENS_PER_CHARACTER = 0.7

/** Cuts a task into the events that tell of it. */
export function cutTask(steps: AnswerStep[], turnId: string): Piece[] {
  const isFailure = steps.at(-1)?.kind === 'failure'
  const placed = placeSteps(steps, turnId, !isFailure)
  const pieces = placed.flatMap(cutStep).map((part) => ({ ...part, after: part.after * PATIENCE }))
  if (isFailure) return pieces

  const messageId = placed.findLast(({ step }) => step.kind === 'text')?.messageId
  const elapsedMs = pieces.reduce((sum, { after }) => sum + after, 0)
  const totalTokens = Math.round(JSON.stringify(steps).length * TOKENS_PER_CHARACTER)
  return [
    ...pieces,
    piece(50, 'message', { role: 'assistant', id: messageId, content: '', finishReason: 'stop' }),
    piece(10, 'usage', { totalTokens }),
    piece(10, 'done', { ...filesOf(placed), elapsedMs: Math.round(elapsedMs), totalTokens }),
  ]
}

const piece = (after: number, type: string, data: TaskFrame['data'], step?: AnswerStep): Piece => ({
  after,
  event: 'task',
  data: { type, data },
  ...(step && { step }),
})

function cutStep(placed: TaskStep): Piece[] {
  const { step, messageId, callId } = placed
  const metadata = stageFields(placed)
  switch (step.kind) {
    case 'reasoning':
    case 'text':
      return cutText(step).map((part) => {
        const content = part.step?.kind === step.kind ? part.step.text : ''
        return step.kind === 'text'
          ? piece(part.after, 'message', { role: 'assistant', id: messageId, content, metadata }, part.step)
          : piece(part.after, 'reasoning', { id: messageId, content, metadata }, part.step)
      })
    case 'tool': {
      const call = { tool_call_id: callId, name: step.name, metadata }
      const result = { result: asText(step.result), is_error: step.hasFailed ?? false }
      return [
        piece(200, 'tool', { ...call, phase: 'start', args: JSON.stringify(step.input) }),
        piece(step.seconds * 1_000, 'tool', { ...call, phase: 'completed', ...result }, step),
      ]
    }
    case 'failure':
      return [piece(250, 'error', { reason: step.reason, message: step.message }, step)]
    default:
      // nothing is sent when a stage begins or a file is written: the events around it tell
      return [{ after: 0, event: 'silent', data: {}, step }]
  }
}

/** All files, and for each the tool that wrote it. */
export function filesOf(placed: TaskStep[]) {
  const files = placed.flatMap(({ step, callId }) => (step.kind === 'file' && step.record ? [{ step, callId }] : []))
  return {
    artifacts: files.map(({ step }) => step.record ?? {}),
    toolArtifacts: files.map(({ step: { record, path }, callId }) => ({
      storageKey: record?.storageKey,
      sandboxPath: path,
      toolCallId: callId,
      toolName: 'write_file',
      op: 'write',
    })),
  }
}
