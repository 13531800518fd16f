import { type ReactNode, useEffect, useState } from 'react'
import type { TaskHelperMessage } from '../../conversation'
import { formatElapsed, timelineElapsedMs } from './elapsed'
import { FoldButton } from './FoldButton'
import type { RenderStep } from './ProcessGroup'
import { ProcessGroups } from './ProcessGroups'
import type { ProcessStepGroup } from './splitProcess'
import css from './ProcessTimeline.module.css'
import { Running } from './Running'
import { SmoothFold } from './SmoothFold'

interface ProcessTimelineProps {
  groups: readonly ProcessStepGroup[]
  /** The turn's status message. */
  status?: TaskHelperMessage
  active: boolean
  aborted?: boolean
  /** The task goes on, and nothing on the screen tells what it does. */
  showPendingProcess: boolean
  renderMessage: RenderStep
  /** What the assistant has said last: it stays when the way to it folds away. */
  children?: ReactNode
}

/** How a task goes and for how long, with its stages while it runs or when they are unfolded. */
export function ProcessTimeline(props: ProcessTimelineProps) {
  const { groups, status, active, aborted = false, showPendingProcess, renderMessage, children } = props
  const [isOpen, setOpen] = useState(active)
  const [wasActive, setWasActive] = useState(active)
  if (wasActive !== active) {
    setWasActive(active)
    setOpen(active)
  }
  const title = turnStatusTitle(active, aborted, status?.metadata?.hasSseFrame === true)
  // between two steps their stage goes on; after some words a new one is about to begin
  const isStageOpen = groups.length > 0 && !children
  const pendingGroups = [{ key: 'pending', messages: [] }]
  return (
    <>
      <FoldButton isOpen={isOpen} onToggle={() => setOpen(!isOpen)}>
        {active ? <Running>{title}</Running> : title}
        <Elapsed metadata={status?.metadata} active={active} />
      </FoldButton>
      <SmoothFold folded={!isOpen}>
        {isOpen && groups.length > 0 && (
          <div className={css.stages}>
            <ProcessGroups
              groups={groups}
              active={active}
              pending={showPendingProcess && isStageOpen}
              renderMessage={renderMessage}
            />
          </div>
        )}
      </SmoothFold>
      {children}
      {isOpen && showPendingProcess && !isStageOpen && (
        <div className={css.stages}>
          <ProcessGroups groups={pendingGroups} active={active} pending renderMessage={renderMessage} />
        </div>
      )}
    </>
  )
}

export function turnStatusTitle(active: boolean, aborted: boolean, hasSseFrame: boolean): string {
  if (aborted) return '任务已停止'
  if (!active) return '任务已完成'
  return hasSseFrame ? '任务执行中' : '任务待确认'
}

function Elapsed({ metadata, active }: { metadata: unknown; active: boolean }) {
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    if (!active) return
    const timer = setInterval(() => setNow(Date.now()), 1000)
    return () => clearInterval(timer)
  }, [active])
  const label = formatElapsed(timelineElapsedMs(metadata, active, now), active)
  return label && <span className={css.elapsed}>・ {label}</span>
}
