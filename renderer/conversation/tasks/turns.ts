import { getStageIntro } from './stageIntro'
import type { TaskHelperMessage, TaskTurn } from './types'

/** Cuts a conversation into questions with all that came of them. */
export function splitIntoTurns(messages: readonly TaskHelperMessage[]): TaskTurn[] {
  const turns: TaskTurn[] = []
  for (const message of messages) {
    const turn = turns.at(-1)
    if (message.role === 'user') turns.push({ key: message.id, user: message, body: [] })
    else if (message.role === 'status') {
      if (turn?.user) turn.status = message
    } else if (turn) turn.body.push(message)
    else turns.push({ key: `turn_head_${message.id}`, body: [message] })
  }
  return turns
}

export const isBlank = (text: string | undefined): boolean => !text?.trim()

/** There is something to show for the message. */
export function isRenderableTaskMessage(message: TaskHelperMessage): boolean {
  const { role, content, reasoning, skills, attachments, artifacts, streaming, error, tool, metadata } = message
  if (role === 'user') return !isBlank(content) || Boolean(skills?.length) || Boolean(attachments?.length)
  if (role === 'assistant') {
    if (streaming || !isBlank(content) || !isBlank(reasoning)) return true
    return Boolean(artifacts?.length) || getStageIntro(metadata) !== undefined
  }
  if (role !== 'tool') return false
  return Boolean(streaming || error || tool?.toolName || tool?.toolCallId) || !isBlank(content)
}

/** The task goes on, and nothing on the screen tells what it does. */
export const shouldShowPendingProcess = (turn: TaskTurn, isLast: boolean, isAnswering: boolean): boolean =>
  isAnswering &&
  isLast &&
  turn.status?.status === 'running' &&
  !turn.body.some((message) => message.streaming && isRenderableTaskMessage(message))
