import css from './process.module.css'

/** Something is on its way. Screen readers learn it from the conversation's own announcements. */
export const Thinking = ({ text = '正在思考' }: { text?: string }) => (
  <p aria-hidden="true" className={css.running}>
    {text}
  </p>
)
