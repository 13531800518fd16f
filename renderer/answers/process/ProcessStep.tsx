/*
 * Chooses how one message on the way to an answer is drawn. A tool message becomes a card that can
 * hand its preview to `onOpenToolPreview`; other messages show their reasoning first and their
 * text after it.
 */
import { type TaskHelperMessage, isBlank } from '../../conversation'
import type { OpenToolPreview } from './openToolPreview'
import { ReasoningBlock } from './ReasoningBlock'
import { StepText } from './StepText'
import { ToolCallCard } from './ToolCallCard'

interface ProcessStepProps {
  message: TaskHelperMessage
  onOpenToolPreview: OpenToolPreview
}

/** A thought, a few words or a tool call on the way to an answer. */
export function ProcessStep({ message, onOpenToolPreview }: ProcessStepProps) {
  const { role, content, reasoning = '', streaming = false } = message
  if (role === 'tool') return <ToolCallCard msg={message} onOpenToolPreview={onOpenToolPreview} />
  // Once there is text, the thought no longer counts as streaming, only the text does.
  const hasText = !isBlank(content)
  return (
    <>
      <ReasoningBlock content={reasoning} streaming={streaming && !hasText} />
      {hasText && <StepText text={content} streaming={streaming} />}
    </>
  )
}
