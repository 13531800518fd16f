import { memo } from 'react'
import { isRenderableTaskMessage, type TaskHelperMessage, type TaskTurn } from '../../conversation'
import type { RenderStep } from '../process/ProcessGroup'
import { ProcessTimeline } from '../process/ProcessTimeline'
import { groupProcessMessages, type ProcessStepGroup, splitProcessAndResult } from '../process/splitProcess'
import type { Entrances } from './Entrances'
import { TaskHelperMessageItem } from './TaskHelperMessageItem'
import css from './taskList.module.css'

interface TaskTurnViewProps {
  turn: TaskTurn
  /** Its task runs. */
  active: boolean
  /** The task runs, and nothing on the screen tells what it does. */
  pending: boolean
  entrances: Entrances
  renderStep: RenderStep
  /** Its question never arrived. */
  onRetry?: () => void
}

/** A question, the way to its answer, and the answer. */
export const TaskTurnView = memo(function TaskTurnView(props: TaskTurnViewProps) {
  const { turn, active, pending, entrances, renderStep, onRetry } = props
  const { user, status, body } = turn
  const { stages, lastWords, isFinal } = arrange(body, status?.status === 'done')
  return (
    <>
      {user && <TaskHelperMessageItem msg={user} entrances={entrances} />}
      {(status || stages.length > 0 || lastWords) && (
        <div className={css.answer} role="group" aria-label="回答" aria-busy={active}>
          <ProcessTimeline
            groups={stages}
            status={status}
            active={active}
            aborted={status?.status === 'aborted'}
            showPendingProcess={pending}
            renderMessage={renderStep}
          >
            {lastWords && (
              <TaskHelperMessageItem
                key={body.findLast(isRenderableTaskMessage)?.id}
                msg={lastWords}
                presentation={isFinal ? 'result' : 'process'}
                isLastWord
                entrances={entrances}
                onRetry={onRetry}
              />
            )}
          </ProcessTimeline>
        </div>
      )}
    </>
  )
}, showsTheSame)

interface Arrangement {
  stages: ProcessStepGroup[]
  lastWords?: TaskHelperMessage
  /** They are the answer. */
  isFinal: boolean
}

/**
 * What was said last stands below the stages from its first word. If it turns out to be the answer it stays there, and
 * a long text isn't drawn twice; if more steps follow, it moves to its stage.
 */
function arrange(body: readonly TaskHelperMessage[], isDone: boolean): Arrangement {
  const { processMessages, resultMessages } = splitProcessAndResult(body, isDone)
  const groups = groupProcessMessages(processMessages)
  const [answer] = resultMessages
  if (answer) return { stages: groups, lastWords: answer, isFinal: true }
  const last = groups.at(-1)
  if (!last?.result) return { stages: groups, isFinal: false }
  const { key, messages, result } = last
  const earlier = groups.slice(0, -1)
  return { stages: messages.length > 0 ? [...earlier, { key, messages }] : earlier, lastWords: result, isFinal: false }
}

/** Turns are made anew with every change of the conversation; their messages stay the same objects. */
function showsTheSame(before: TaskTurnViewProps, after: TaskTurnViewProps): boolean {
  const [old, now] = [before.turn, after.turn]
  return (
    before.active === after.active &&
    before.pending === after.pending &&
    before.renderStep === after.renderStep &&
    before.onRetry === after.onRetry &&
    old.user === now.user &&
    old.status === now.status &&
    old.body.length === now.body.length &&
    now.body.every((message, index) => message === old.body[index])
  )
}
