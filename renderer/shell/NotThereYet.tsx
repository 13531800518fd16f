import css from './NotThereYet.module.css'

/** In place of a screen that the product doesn't have yet. */
export function NotThereYet({ what }: { what: string }) {
  return <p className={css.notice}>{what}功能尚未开放。</p>
}
