/*
 * Rebuilds messages and files from the steps kept in a conversation. Each turn is placed once by
 * placeSteps, the function that cutTask uses too, so steps are grouped into messages by the same
 * rules as in the stream. From the placed steps messagesOf makes the question and what follows it,
 * and filesOf the two lists of files. Nothing in the conversation is changed.
 */
import type { StoredMessage } from '../../shared/service/conversations'
import type { TaskHistorySnapshot } from '../../shared/service/taskAssistant'
import { asText, isRunning } from '../conversations/history'
import { type Conversation, type Turn, turnsOf } from '../conversations/store'
import { placeSteps, stageFields, type TaskStep } from './messages'
import { filesOf } from './pieces'

/** A conversation as work mode loads it, with as much of a running task as has come. */
export function taskHistory(conversation: Conversation): TaskHistorySnapshot {
  const turns = turnsOf(conversation)
  const told = turns.map((turn) => ({ turn, placed: placeTurn(turn) }))
  const files = told.map(({ placed }) => filesOf(placed))
  return {
    messages: told.flatMap(({ turn, placed }) => messagesOf(turn, placed)),
    artifacts: files.flatMap(({ artifacts }) => artifacts),
    toolArtifacts: files.flatMap(({ toolArtifacts }) => toolArtifacts),
    chatting: turns.some(isRunning),
  }
}

/**
 * A running turn has its steps in the run, a finished one in the turn itself. While it runs, the
 * last text is not yet taken for the final answer and so keeps its stage.
 */
const placeTurn = (turn: Turn) =>
  placeSteps(turn.run && isRunning(turn) ? turn.run.steps : turn.steps, turn.reqId, !isRunning(turn))

function messagesOf(turn: Turn, placed: TaskStep[]): StoredMessage[] {
  const run = { session_id: turn.requestId }
  const question: StoredMessage = {
    role: 'user',
    id: `${turn.reqId}-question`,
    chatId: turn.reqId,
    content: turn.question,
    attachments: turn.attachments ?? [],
    skills: turn.skills ?? [],
    timestamp: turn.askedAt,
    metadata: run,
  }
  // The last text counts even if other steps follow it. It alone gets the finish reason and the
  // files; in a task without text, the files stand just in the lists of the snapshot.
  const final = isRunning(turn) ? undefined : placed.findLast(({ step }) => step.kind === 'text')
  // One step gives no message, one, or two. Reasoning and the text after it share a messageId,
  // hence the suffix on the id of the reasoning.
  const answer = placed.flatMap((place): StoredMessage[] => {
    const { step, messageId, callId } = place
    // All start with the time of the end; the return below sets the first one back. Asked at 1000
    // and answered at 9000, three messages bear 1000, 9000 and 9000. A single message bears 1000.
    const common = { timestamp: turn.answeredAt, metadata: { ...run, ...stageFields(place) } }
    switch (step.kind) {
      case 'reasoning':
        return [{ ...common, role: 'assistant', id: `${messageId}-reasoning`, content: '', reasoning: step.text }]
      case 'text':
        return [
          {
            ...common,
            role: 'assistant',
            id: messageId,
            content: step.text,
            ...(place === final && { finishReason: 'stop', ...filesOf(placed) }),
          },
        ]
      case 'failure':
        return [{ ...common, role: 'assistant', id: messageId, content: step.message, isError: true }]
      // Call and result are two messages tied by callId. The arguments travel as JSON text, as
      // they do in the stream.
      case 'tool': {
        const call = { toolCallId: callId, toolName: step.name }
        const args = JSON.stringify(step.input)
        return [
          {
            ...common,
            role: 'tool_calls',
            toolCalls: [{ id: callId, function: { name: step.name, arguments: args } }],
          },
          { ...common, ...call, role: 'tool_result', content: asText(step.result), isError: step.hasFailed ?? false },
        ]
      }
      default:
        return []
    }
  })
  // how long the task took is read from its first and its last message
  return [
    question,
    ...answer.map((message, index) => (index === 0 ? { ...message, timestamp: turn.askedAt } : message)),
  ]
}
