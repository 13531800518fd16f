/*
 * Draws announced steps either as a single search line with the current title or as a list of all
 * titles. `status` is the position of the current title in both.
 */
import { Icon } from '../../shell/ui/marks/Icon'
import { Running } from '../process/Running'
import type { AnnouncedSteps } from './announcedSteps'
import css from './thinking.module.css'

/** What the service does before a long answer begins. */
export function ProcessStepIndicator({ steps: { type, status, titles } }: { steps: AnnouncedSteps }) {
  if (type === 1) {
    return (
      <p className={css.search}>
        <Icon name="search" size={16} />
        <Running>{titles[status] ?? ''}</Running>
      </p>
    )
  }
  // With status 1 of three titles, the first is checked, the second runs and the third is plain.
  return (
    <ol aria-label="准备步骤" className={css.preparation}>
      {titles.map((title, index) => (
        <li key={index} aria-current={index === status ? 'step' : undefined}>
          {index < status && <Icon name="check" size={16} />}
          {index === status ? <Running>{title}</Running> : title}
        </li>
      ))}
    </ol>
  )
}
