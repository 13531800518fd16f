import css from './conversation.module.css'

/** Above the composer of a conversation that hasn't begun. */
export const Welcome = ({ title, note }: { title: string; note: string }) => (
  <header className={css.welcome}>
    <h1>{title}</h1>
    <p>{note}</p>
  </header>
)
