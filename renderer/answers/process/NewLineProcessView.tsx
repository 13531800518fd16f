/*
 * Turns the reasoning, process items and tool calls of an answer into groups of steps and chooses
 * how to draw them. Items are computed first and groups from them; then early returns deal with
 * errors, recovery and answers that have nothing to show yet, and their order decides which case
 * wins. What remains is drawn as running groups or as one folded line, both through the same
 * renderStep.
 */
import { memo, useCallback, useMemo, useState } from 'react'
import { type NewLineProcessItem, type NewLineToolItem, isBlank } from '../../conversation'
import { ToolDetailDrawer, type ToolPreview } from '../../preview'
import { formatElapsedChinese } from './elapsed'
import { FoldButton } from './FoldButton'
import css from './NewLineProcessView.module.css'
import { buildNewLineProcessGroups, processItemsOf } from './newLineGroups'
import type { OpenToolPreview } from './openToolPreview'
import type { RenderStep } from './ProcessGroup'
import { ProcessGroups } from './ProcessGroups'
import type { ProcessStepGroup } from './splitProcess'
import { ProcessStep } from './ProcessStep'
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
  /** Absent: tool calls open over the page. */
  onOpenToolPreview?: OpenToolPreview
}

/**
 * One shared array as the default: a new one at each render would make the memoized items and
 * groups be computed again.
 */
const noItems: NewLineProcessItem[] = []

/** What the assistant thinks and does on its way to an answer. */
export const NewLineProcessView = memo(function NewLineProcessView(props: NewLineProcessViewProps) {
  const { tools, reasoning = '', streaming, recovering = false, cancelled, onOpenToolPreview } = props
  const { processItems = noItems, showStreamingThinking = true } = props
  const [ownPreview, setOwnPreview] = useState<ToolPreview>()
  const open = onOpenToolPreview ?? setOwnPreview
  // The state setter keeps its identity, so this function changes only when the parent passes
  // another callback. ProcessGroup compares it by identity and would redraw otherwise.
  const renderStep = useCallback<RenderStep>(
    (message) => <ProcessStep message={message} onOpenToolPreview={open} />,
    [open],
  )
  const items = useMemo(() => processItemsOf(processItems, reasoning, tools), [processItems, reasoning, tools])
  const groups = useMemo(() => buildNewLineProcessGroups(items, tools, streaming), [items, tools, streaming])

  if (props.error) return null
  // Must come before the plain recovering check, which would return nothing and hide the message.
  if (!cancelled && props.recoveryFailed && (recovering || streaming)) {
    return (
      <p role="status" className={css.interrupted}>
        连接中断，请刷新重试
      </p>
    )
  }
  if (!cancelled && recovering) return null
  // An empty list passes this test too, so a stream without items and one with only status items
  // are treated alike.
  if (streaming && items.every(({ type }) => type === 'status')) {
    return showStreamingThinking && !cancelled && <Thinking />
  }
  if (!streaming && groups.length === 0) return null

  // A cancelled answer keeps its steps in view, even when folding is asked for.
  const isFolded = props.collapseOnComplete && !streaming && !cancelled
  return (
    <section className={css.process}>
      {isFolded ? (
        <FoldedSteps label={formatElapsedChinese(props.elapsedMs)} groups={groups} renderStep={renderStep} />
      ) : (
        <RunningSteps
          groups={groups}
          streaming={streaming && !cancelled}
          showGenerating={showStreamingThinking}
          renderStep={renderStep}
        />
      )}
      {!onOpenToolPreview && <ToolDetailDrawer preview={ownPreview} onClose={() => setOwnPreview(undefined)} />}
    </section>
  )
})

interface StepsProps {
  groups: readonly ProcessStepGroup[]
  renderStep: RenderStep
}

function RunningSteps({ groups, streaming, showGenerating, renderStep }: StepsProps & RunningStepsProps) {
  const said = groups.flatMap(({ result }) => (result && !isBlank(result.content) ? [result] : []))
  const isSpeaking = said.some((message) => message.streaming)
  // Looks at steps only, not at results. With one finished result and a step that still streams,
  // isWorking is true and isSpeaking false, so the generating line stays away; it appears once
  // that step ends while the answer goes on.
  const isWorking = groups.some(({ messages }) => messages.some((message) => message.streaming))
  const isPending = streaming && !isSpeaking && !isWorking && said.length === 0
  // Without any group, an empty one stands in, so that there is a stage to show as pending.
  const shown = isPending && groups.length === 0 ? [{ key: 'pending', messages: [] }] : groups
  return (
    <>
      <ProcessGroups groups={shown} active={streaming} pending={isPending} renderMessage={renderStep} />
      {showGenerating && streaming && said.length > 0 && (isSpeaking || !isWorking) && (
        <div className={css.generating}>
          <Thinking text="正在生成" />
        </div>
      )}
    </>
  )
}
interface RunningStepsProps {
  streaming: boolean
  showGenerating: boolean
}

function FoldedSteps({ label, groups, renderStep }: StepsProps & { label: string }) {
  const [open, setOpen] = useState(false)
  // Each result follows the messages of its own group: two messages with a result, then a group of
  // one message, give four steps in that order.
  const steps = groups.flatMap(({ messages, result }) => (result ? [...messages, result] : messages))
  return (
    <>
      <FoldButton isOpen={open} onToggle={() => setOpen(!open)}>
        {label}
      </FoldButton>
      {open && (
        <ol className={css.steps}>
          {steps.map((step) => (
            <li key={step.id}>{renderStep(step)}</li>
          ))}
        </ol>
      )}
    </>
  )
}
