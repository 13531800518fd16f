import { useCallback, useRef, useState } from 'react'
import {
  useTaskHelperStore,
  shouldShowPendingProcess,
  splitIntoTurns,
  type TaskHelperMessage,
  type TaskTurn,
} from '../../conversation'
import { holdScrollForFolding } from '../../markdown'
import type { ToolPreview } from '../../preview'
import { Entry, intoStretches, Stretch } from '../nearby/Stretch'
import type { RenderStep } from '../process/ProcessGroup'
import { Entrances } from './Entrances'
import { TaskHelperMessageItem } from './TaskHelperMessageItem'
import { TaskTurnView } from './TaskTurnView'
import { useFollowedEnd } from './useFollowedEnd'

interface TaskHelperMessageListProps {
  /** Keep it the same function. Absent: tool calls don't open. */
  onOpenToolPreview?: (preview: ToolPreview) => void
  /** Absent: those of the current task conversation. What doesn't change must stay the same object. */
  messages?: readonly TaskHelperMessage[]
  isAnswering?: boolean
  /** The newest question never arrived: asks it again. Keep it the same function. */
  onRetry?: () => void
  /** The page around it scrolls to new messages. */
  scrollManagedByHost?: boolean
}

/** A task's conversation: questions, the stages of the work, answers with their files. */
export function TaskHelperMessageList(props: TaskHelperMessageListProps) {
  const { onOpenToolPreview, onRetry, scrollManagedByHost = false } = props
  const stored = useTaskHelperStore((state) => state.getMessages())
  const isTaskRunning = useTaskHelperStore((state) => state.isAnswering)
  const { messages = stored, isAnswering = isTaskRunning } = props
  const end = useRef<HTMLDivElement>(null)
  useFollowedEnd(end, !scrollManagedByHost, messages, isAnswering)

  const [entrances] = useState(() => new Entrances())
  const renderStep = useCallback<RenderStep>(
    (msg) => (
      <TaskHelperMessageItem
        msg={msg}
        presentation="process"
        entrances={entrances}
        onOpenToolPreview={onOpenToolPreview}
      />
    ),
    [entrances, onOpenToolPreview],
  )
  const turns = splitIntoTurns(messages)
  if (turns.length === 0) return null
  return (
    <div onClickCapture={holdScrollForFolding}>
      {intoStretches(turns).map(({ part, seenFirst }, index) => (
        <Stretch key={index} texts={part.flatMap(textsOf)} seenFirst={seenFirst}>
          {part.map((turn) => {
            const isLast = turn === turns.at(-1)
            return (
              <Entry key={turn.key}>
                <TaskTurnView
                  turn={turn}
                  active={isLast && isAnswering && turn.status?.status === 'running'}
                  pending={shouldShowPendingProcess(turn, isLast, isAnswering)}
                  entrances={entrances}
                  renderStep={renderStep}
                  onRetry={isLast ? onRetry : undefined}
                />
              </Entry>
            )
          })}
        </Stretch>
      ))}
      <div ref={end} />
    </div>
  )
}

const textsOf = ({ user, body }: TaskTurn): string[] =>
  [user, body.findLast(({ role }) => role === 'assistant')].flatMap((message) => message?.content ?? [])
