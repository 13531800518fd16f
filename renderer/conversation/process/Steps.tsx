/*
 * Renders prepared steps as an ordered list and picks a view for each by its kind. The kind and a
 * tool's failure also go into data attributes on the list item.
 */
import { MarkdownAnswer } from '../../markdown'
import css from './process.module.css'
import type { ProcessStep } from './processSteps'
import { Thought } from './Thought'

export const Steps = ({ steps }: { steps: readonly ProcessStep[] }) => (
  <ol className={css.steps}>
    {steps.map((step) => (
      <li key={step.id} data-kind={step.kind} data-failed={step.kind === 'tool' && step.failed}>
        <Step step={step} />
      </li>
    ))}
  </ol>
)

function Step({ step }: { step: ProcessStep }) {
  if (step.kind === 'tool') return <span className={step.streaming ? css.running : undefined}>{step.label}</span>
  if (step.kind === 'thought') return <Thought text={step.text} streaming={step.streaming} />
  // Only messages are left here; they count as complete as soon as they stop streaming.
  return (
    <MarkdownAnswer
      mdText={step.text}
      from="task_helper"
      isAnswerComplete={!step.streaming}
      showStreamingCursor={false}
      showQuote={false}
    />
  )
}
