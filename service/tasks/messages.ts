import { toolCallId } from '../answers/pieces'
import type { AnswerStep } from '../answers/steps'

export interface TaskStep {
  step: AnswerStep
  /** The assistant's message that it belongs to. A new one begins after each tool and after each text. */
  messageId: string
  /** Title of the stage that it belongs to; the final answer stands outside. */
  stage?: string
  /** Of the tool at hand. */
  callId: string
}

/** Says for each step where it belongs: the same while it is sent and when it is read again. */
export function placeSteps(steps: AnswerStep[], turnId: string, isOver: boolean): TaskStep[] {
  // what a stopped task said between its steps is no answer
  const final = isOver && steps.at(-1)?.kind === 'text' ? steps.length - 1 : -1
  let number = 0
  let isOpen = false
  let stage: string | undefined
  let callId = ''
  return steps.map((step, index) => {
    if (step.kind === 'stage') stage = step.title
    const isSaid = step.kind === 'reasoning' || step.kind === 'text'
    if (isSaid && !isOpen) number++
    if (isSaid) isOpen = step.kind === 'reasoning'
    if (step.kind === 'tool') {
      isOpen = false
      callId = toolCallId(turnId, index)
    }
    return { step, callId, messageId: `${turnId}-m${number}`, ...(stage && index !== final && { stage }) }
  })
}

export const stageFields = ({ stage, messageId }: TaskStep) =>
  stage ? { stage_intro: stage, stage_intro_message_id: messageId } : {}
