import css from './messages.module.css'

/** Stands for what a message should hold and doesn't. */
export const Missing = ({ children }: { children: string }) => <p className={css.missing}>{children}</p>
