/*
 * Turns the raw process items, tools and reasoning into steps and decides how much of them to
 * show. The early returns are ordered by weight: an error, a lost connection, a recovery under
 * way, nothing to tell, and then the folded form. What is left draws the open list, with a line
 * for thinking when no step is running.
 */
import { memo, useMemo, useState } from 'react'
import { Icon } from '../../../shell/brand/Icon'
import { MarkdownAnswer } from '../../markdown'
import type { NewLineProcessItem, NewLineToolItem } from '../../stream/types'
import { formatElapsedChinese } from './elapsed'
import css from './process.module.css'
import { type ProcessStep, processSteps } from './processSteps'
import { Thought } from './Thought'

interface NewLineProcessViewProps {
  tools: NewLineToolItem[]
  processItems?: NewLineProcessItem[]
  reasoning?: string
  streaming: boolean
  /** The page is returning to a running answer. */
  recovering?: boolean
  recoveryFailed?: boolean
  error?: string
  cancelled: boolean
  showStreamingThinking?: boolean
  /** Fold the steps away when the answer is complete. */
  collapseOnComplete?: boolean
  elapsedMs?: unknown
}

/**
 * One shared array, since a new [] as the default on each render would make useMemo compute the
 * steps again.
 */
const noItems: NewLineProcessItem[] = []

/** What the assistant thinks and does on its way to an answer. */
export const NewLineProcessView = memo(function NewLineProcessView(props: NewLineProcessViewProps) {
  const { tools, processItems = noItems, reasoning = '', streaming, recovering, cancelled } = props
  const steps = useMemo(
    () => processSteps({ processItems, tools, reasoning, streaming }),
    [processItems, tools, reasoning, streaming],
  )
  // An error hides the steps too; its message is left to the component around this one.
  if (props.error) return null
  // The flag counts only for an answer that is still running or being recovered; a finished or
  // cancelled one shows its steps as usual.
  if (props.recoveryFailed && (recovering || streaming) && !cancelled) {
    return (
      <p role="status" className={css.interrupted}>
        连接中断，请刷新重试
      </p>
    )
  }
  if (recovering && !cancelled) return null
  // Without this, a finished answer with no steps would get a fold button with nothing behind it.
  if (!streaming && steps.length === 0) return null
  // A cancelled answer isn't folded, so the reader sees how far it came.
  if (props.collapseOnComplete && !streaming && !cancelled) {
    return <Folded label={formatElapsedChinese(props.elapsedMs)} steps={steps} />
  }
  // A running step shows its own progress, so the line appears only between steps or before the
  // first. Leaving out showStreamingThinking counts as yes.
  const isWaiting = streaming && !cancelled && !steps.some((step) => step.streaming)
  return (
    <div className={css.process}>
      <Steps steps={steps} />
      {isWaiting && props.showStreamingThinking !== false && <p className={css.thinking}>正在思考</p>}
    </div>
  )
})

function Folded({ label, steps }: { label: string; steps: ProcessStep[] }) {
  // Mounted when the streaming ends, so the steps fold at that moment; they are drawn only while
  // open.
  const [open, setOpen] = useState(false)
  return (
    <div className={css.process}>
      <button type="button" className={css.summary} aria-expanded={open} onClick={() => setOpen(!open)}>
        {label}
        <Icon name="history" size={14} />
      </button>
      {open && <Steps steps={steps} />}
    </div>
  )
}

/**
 * An empty list yields false, which React draws as nothing, so no bare ol appears.
 */
const Steps = ({ steps }: { steps: ProcessStep[] }) =>
  steps.length > 0 && (
    <ol className={css.steps}>
      {steps.map((step) => (
        <li key={step.id} data-kind={step.kind} data-running={step.streaming}>
          <Step step={step} />
        </li>
      ))}
    </ol>
  )

function Step({ step }: { step: ProcessStep }) {
  if (step.kind === 'tool') return step.label
  if (step.kind === 'thought') return <Thought text={step.text} streaming={step.streaming} />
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
