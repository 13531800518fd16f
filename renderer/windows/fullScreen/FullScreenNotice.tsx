import css from './FullScreenNotice.module.css'

/** Of a long name only the end tells whose it is. */
const SHOWN = 40

/** Lies over a site that fills the screen, for a moment. */
export function FullScreenNotice() {
  const site = new URLSearchParams(location.search).get('site') ?? ''
  return (
    <div className={css.frame}>
      <div role="status" className={css.notice}>
        <h1>
          <strong>{site.length > SHOWN ? `…${site.slice(-SHOWN)}` : site || '这个网页'}</strong> 正在全屏显示
        </h1>
        <span className={css.leave}>
          按 <kbd>Esc</kbd> 退出
        </span>
      </div>
    </div>
  )
}
