/** Tells a task's answer from the way to it, and cuts the way into stages with titles. */
import {
  getStageIntro,
  getSourceMessageId,
  isBlank,
  isRenderableTaskMessage,
  type TaskHelperMessage,
} from '../../conversation'
import { perObject } from './perObject'
import { toolStepLabel } from './toolLabels'

export interface ProcessStepGroup {
  /** Unique within the turn. */
  key: string
  messages: TaskHelperMessage[]
  /** What the assistant said at the end of these steps. */
  result?: TaskHelperMessage
}

/** Parts of messages that are drawn apart. */
const withoutFiles = { content: '', artifacts: [], streaming: false }
const lastThought = perObject((message: TaskHelperMessage) => ({ ...message, ...withoutFiles }))
const thoughtBefore = perObject((message: TaskHelperMessage) => ({
  ...message,
  ...withoutFiles,
  id: `${message.id}_process_reasoning`,
}))
const finalAnswer = perObject((message: TaskHelperMessage) => ({
  ...message,
  reasoning: '',
  id: `${message.id}_result`,
}))
const narration = perObject((message: TaskHelperMessage) => ({
  ...message,
  reasoning: '',
  id: `${message.id}_process_result`,
}))

function isFinal({ role, content, artifacts, error, metadata }: TaskHelperMessage, statusDone: boolean): boolean {
  if (role !== 'assistant') return false
  if (artifacts?.length) return true
  const finishReason = metadata?.finishReason ?? metadata?.finish_reason
  return finishReason === 'stop' || (!isBlank(content) && (Boolean(error) || statusDone))
}

export function splitProcessAndResult(messages: readonly TaskHelperMessage[], statusDone = false) {
  const shown = messages.filter(isRenderableTaskMessage)
  const last = shown.at(-1)
  if (!last || !isFinal(last, statusDone)) return { processMessages: shown, resultMessages: [] }
  const { content, reasoning, artifacts, streaming } = last
  const hasResult = !isBlank(content) || Boolean(artifacts?.length) || Boolean(streaming)
  return {
    processMessages: [...shown.slice(0, -1), ...(isBlank(reasoning) ? [] : [lastThought(last)])],
    resultMessages: hasResult ? [finalAnswer(last)] : [],
  }
}

/** What the assistant says between its steps ends a group. */
export function groupProcessMessages(messages: readonly TaskHelperMessage[]): ProcessStepGroup[] {
  const groups: ProcessStepGroup[] = []
  let pending: TaskHelperMessage[] = []
  for (const message of messages) {
    if (message.role !== 'assistant' || isBlank(message.content)) {
      pending.push(message)
      continue
    }
    const key = pending[0]?.id ?? message.id
    if (!isBlank(message.reasoning)) pending.push(thoughtBefore(message))
    groups.push({ key, messages: pending, result: narration(message) })
    pending = []
  }
  const [first] = pending
  return first ? [...groups, { key: first.id, messages: pending }] : groups
}

const LONGEST_TITLE = 28

function cutTitle(title: string): string {
  const characters = Array.from(title)
  return characters.length > LONGEST_TITLE ? `${characters.slice(0, LONGEST_TITLE - 3).join('')}...` : title
}

/** The title that the service gave to the stage. */
function announcedTitle({ messages, result }: ProcessStepGroup): string | undefined {
  const assistants = messages.filter(({ role }) => role === 'assistant').toReversed()
  const [newest] = result ? [result] : assistants
  // a stage of tool calls alone: they know where they belong
  if (!newest) return messages.map(({ metadata }) => getStageIntro(metadata)).findLast(Boolean)?.title
  const sourceId = getSourceMessageId(newest)
  return [...(result ? [result] : []), ...assistants]
    .map(({ metadata }) => getStageIntro(metadata))
    .find((intro) => intro?.messageId === sourceId)?.title
}

/** @param pending the task goes on, and nothing tells what it does */
export function processGroupTitle(group: ProcessStepGroup, active: boolean, pending = false): string {
  const announced = announcedTitle(group)
  if (announced) return announced
  if (pending) return '正在思考'
  const { messages, result } = group
  const label = messages
    .toReversed()
    .map(toolStepLabel)
    .find((text) => text !== '')
  if (label) return cutTitle(label)
  if (active) return '正在思考'
  const hasThought = [...messages, ...(result ? [result] : [])].some(({ reasoning }) => !isBlank(reasoning))
  return hasThought ? '思考已完成' : `已完成 ${messages.length} 个步骤`
}
