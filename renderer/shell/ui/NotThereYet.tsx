import css from './NotThereYet.module.css'

interface NotThereYetProps {
  what: string
  /** What the user can do meanwhile, as a sentence. */
  instead?: string
}

/** In place of a screen that the product doesn't have yet. */
export function NotThereYet({ what, instead }: NotThereYetProps) {
  return (
    <p className={css.notice}>
      {what}功能尚未开放。{instead}
    </p>
  )
}
