/*
 * Shows the thoughts, messages and tool calls that lead to an answer. The props pass through
 * processSteps into one list, and a chain of early returns then picks the view: nothing, a notice
 * of a lost connection, a folded summary or the open steps. The order of these checks matters,
 * because an error hides everything and a cancelled answer skips both recovery cases.
 */
import { RightOutlined } from '@ant-design/icons'
import { memo, useMemo, useState } from 'react'
import type { NewLineProcessItem, NewLineToolItem } from '../stream/types'
import { formatElapsedChinese } from './elapsed'
import css from './process.module.css'
import { type ProcessStep, processSteps } from './processSteps'
import { Steps } from './Steps'
import { Thinking } from './Thinking'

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
  /** False: something else tells that the answer is coming. */
  showStreamingThinking?: boolean
  /** Fold the steps away when the answer is complete. */
  collapseOnComplete?: boolean
  elapsedMs?: unknown
}

/**
 * One shared array, since a new [] as the default on each render would change the dependencies of
 * useMemo and rebuild the steps every time.
 */
const noItems: NewLineProcessItem[] = []

/** What the assistant thinks and does on its way to an answer. */
export const NewLineProcessView = memo(function NewLineProcessView(props: NewLineProcessViewProps) {
  const { tools, processItems = noItems, reasoning = '', streaming, recovering = false, cancelled } = props
  const steps = useMemo(
    () => processSteps({ processItems, tools, reasoning, streaming }),
    [processItems, tools, reasoning, streaming],
  )
  if (props.error) return null
  if (!cancelled && props.recoveryFailed && (recovering || streaming)) {
    return (
      <p role="status" className={css.interrupted}>
        连接中断，请刷新重试
      </p>
    )
  }
  if (!cancelled && recovering) return null
  if (!streaming && steps.length === 0) return null
  // Cancelled answers stay unfolded. FoldedSteps mounts only once streaming has ended, so it
  // starts closed.
  if (props.collapseOnComplete && !streaming && !cancelled) {
    return <FoldedSteps label={formatElapsedChinese(props.elapsedMs)} steps={steps} />
  }
  // Covers the gaps in a running answer, such as after a tool has finished and before the next
  // step arrives; a running step already shows activity itself.
  const isIdle = streaming && !cancelled && !steps.some((step) => step.streaming)
  return (
    <div className={css.process}>
      {steps.length > 0 && <Steps steps={steps} />}
      {isIdle && props.showStreamingThinking !== false && <Thinking />}
    </div>
  )
})

function FoldedSteps({ label, steps }: { label: string; steps: readonly ProcessStep[] }) {
  const [open, setOpen] = useState(false)
  return (
    <div className={css.process}>
      <button type="button" className={css.fold} aria-expanded={open} onClick={() => setOpen(!open)}>
        {label}
        <RightOutlined aria-hidden />
      </button>
      {open && <Steps steps={steps} />}
    </div>
  )
}
