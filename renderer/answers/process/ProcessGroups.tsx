import css from './ProcessGroup.module.css'
import { ProcessGroup, type RenderStep } from './ProcessGroup'
import type { ProcessStepGroup } from './splitProcess'

interface ProcessGroupsProps {
  groups: readonly ProcessStepGroup[]
  /** More steps may come. */
  active: boolean
  /** The task goes on, and nothing on the screen tells what it does: the last stage says so. */
  pending: boolean
  renderMessage: RenderStep
}

/** The stages of a task on their line. */
export const ProcessGroups = ({ groups, active, pending, renderMessage }: ProcessGroupsProps) => (
  <ol className={css.stages}>
    {groups.map((group, index) => {
      const isRunning =
        active && index === groups.length - 1 && (pending || group.messages.some(({ streaming }) => streaming))
      return (
        <ProcessGroup
          key={index}
          group={group}
          active={isRunning}
          pending={isRunning && pending}
          renderMessage={renderMessage}
        />
      )
    })}
  </ol>
)
