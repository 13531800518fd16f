/*
 * Reads the preparation steps from the chat session and draws them as a single search line or as a
 * list with the finished steps ticked.
 */
import { type ChatSession, useChat } from '../ChatSession'
import { Running } from '../process/Running'
import { asList, firstText } from '../values'
import { Icon } from '../../shell/ui/Icon'
import css from './thinking.module.css'

/** What the service does before a long answer begins. It leaves with the last step. */
export function ProcessStepIndicator({ session }: { session: ChatSession }) {
  const { type = 0, status, text } = useChat(session, ({ legacy }) => legacy?.steps) ?? {}
  const titles = asList(text).map((title) => firstText(title))
  // status is the index of the current step. With three titles, 0 and 1 are shown and 2 hides
  // everything, as does a missing status.
  if (typeof status !== 'number' || titles.length - 1 <= status) return null
  if (type === 1) {
    return (
      <p className={css.search}>
        <Icon name="search" size={16} />
        <Running>{titles[status] ?? ''}</Running>
      </p>
    )
  }
  // Types other than 0 and 1 draw nothing.
  return (
    type === 0 && (
      <ol aria-label="准备步骤" className={css.preparation}>
        {titles.map((title, index) => (
          <li key={index} aria-current={index === status ? 'step' : undefined}>
            {index < status && <Icon name="check" size={16} />}
            {index === status ? <Running>{title}</Running> : title}
          </li>
        ))}
      </ol>
    )
  )
}
