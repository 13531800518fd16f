import { useContext } from 'react'
import { Spark } from '../../shell/ui/marks/Spark'
import { PageSlots } from '../pieces/pageSlots'
import { Running } from './Running'
import css from './Running.module.css'

/**
 * Something is on its way; without a text, the answer as a whole. Screen readers learn it from the conversation's own
 * announcements.
 */
export function Thinking({ text }: { text?: string }) {
  const { waitingText = '正在思考' } = useContext(PageSlots)
  return (
    <p aria-hidden="true" className={css.thinking}>
      {text === undefined && <Spark running />}
      <Running>{text ?? waitingText}</Running>
    </p>
  )
}
