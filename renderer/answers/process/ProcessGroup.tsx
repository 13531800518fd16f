import { memo, type ReactNode, useState } from 'react'
import type { TaskArtifact, TaskHelperMessage } from '../../conversation'
import { Icon } from '../../shell/ui/marks/Icon'
import { Spark } from '../../shell/ui/marks/Spark'
import { writtenFile } from './writtenFile'
import { ProducedFiles } from '../files/ProducedFiles'
import css from './ProcessGroup.module.css'
import { type ProcessStepGroup, processGroupTitle } from './splitProcess'
import { Running } from './Running'
import { hasToolFailed, isToolFinished, toolStepLabel } from './toolLabels'

export type RenderStep = (message: TaskHelperMessage) => ReactNode

interface ProcessGroupProps {
  group: ProcessStepGroup
  active: boolean
  /** The task goes on, and nothing tells what it does. */
  pending?: boolean
  /** Keep it the same function. */
  renderMessage: RenderStep
}

/** A stage on the line of a task: its title, its steps when it is unfolded, what it wrote, what was said at its end. */
export const ProcessGroup = memo(function ProcessGroup(props: ProcessGroupProps) {
  const { group, active, pending = false, renderMessage } = props
  const { messages, result } = group
  const [isOpen, setOpen] = useState(false)
  const [hadResult, setHadResult] = useState(result !== undefined)
  if (hadResult !== (result !== undefined)) {
    setHadResult(!hadResult)
    if (!hadResult) setOpen(false)
  }
  const files = messages.flatMap(filesOf)
  const last = messages.at(-1)
  const hasFailed = !active && last !== undefined && hasToolFailed(last)
  const state = active ? 'running' : hasFailed ? 'failed' : 'done'
  return (
    <li className={css.stage} data-state={state}>
      {active && <Spark running size={15} />}
      {(last || active) && (
        <StageTitle group={group} state={state} pending={pending} isOpen={isOpen} onToggle={() => setOpen(!isOpen)} />
      )}
      {isOpen && last && (
        <ul className={css.steps}>
          {messages.map((message) => (
            <li key={message.id}>{renderMessage(message)}</li>
          ))}
        </ul>
      )}
      {files.length > 0 && <ProducedFiles artifacts={files} />}
      {result && <div className={css.said}>{renderMessage(result)}</div>}
      {result?.artifacts && <ProducedFiles artifacts={result.artifacts} />}
    </li>
  )
}, showsTheSame)

const filesOf = (message: TaskHelperMessage): TaskArtifact[] => {
  if (message.artifacts?.length) return message.artifacts
  const file = writtenFile(message)
  return file ? [file] : []
}

interface StageTitleProps {
  group: ProcessStepGroup
  state: 'running' | 'failed' | 'done'
  pending: boolean
  isOpen: boolean
  onToggle: () => void
}

function StageTitle({ group, state, pending, isOpen, onToggle }: StageTitleProps) {
  const title = processGroupTitle(group, state === 'running', pending)
  const last = group.messages.at(-1)
  const step = last && isNews(last, state) ? toolStepLabel(last) : ''
  // a title of its own doesn't tell what is going on, or that it went wrong
  const note = !isOpen && !title.endsWith('...') && step !== title ? step : ''
  const words = state === 'running' && !note ? <Running>{title}</Running> : <span>{title}</span>
  return (
    <>
      {last ? (
        <button type="button" className={css.title} title={title} aria-expanded={isOpen} onClick={onToggle}>
          {words}
          <Icon name="chevron" size={16} />
        </button>
      ) : (
        <p className={css.title}>{words}</p>
      )}
      {note && <p className={css.note}>{state === 'running' ? <Running>{note}</Running> : note}</p>}
      {!isOpen && last?.streaming && state === 'running' && <NewestThoughts text={last.reasoning} />}
    </>
  )
}

const isNews = (step: TaskHelperMessage, state: StageTitleProps['state']): boolean =>
  state === 'failed' || (state === 'running' && !isToolFinished(step))

const PIECE = 500

/** The last lines of what is being thought. Of a long text only the end is laid out, cut where it stays for a while. */
function NewestThoughts({ text = '' }: { text?: string }) {
  const start = Math.max(0, Math.floor(text.length / PIECE) - 1) * PIECE
  return (
    text.trim() && (
      <div aria-hidden="true" className={css.thoughts}>
        <p>{text.slice(start).trim()}</p>
      </div>
    )
  )
}

/** Groups are made anew with every change of their turn; their messages stay the same objects. */
function showsTheSame(before: ProcessGroupProps, after: ProcessGroupProps): boolean {
  const [old, now] = [before.group, after.group]
  return (
    before.active === after.active &&
    before.pending === after.pending &&
    before.renderMessage === after.renderMessage &&
    old.result === now.result &&
    old.messages.length === now.messages.length &&
    now.messages.every((message, index) => message === old.messages[index])
  )
}
