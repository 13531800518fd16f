import css from './Running.module.css'

/** Words over which a light passes while what they say is being done. */
export const Running = ({ children }: { children: string }) => <span className={css.running}>{children}</span>
