/*
 * Frames the player it is given, leaves closing to its owner, and offers a view for the time of
 * loading.
 */
import { type ReactNode, useRef } from 'react'
import { useFirstFocus } from './useFirstFocus'
import { IconButton } from '../shell/ui/marks/IconButton'
import { Spark } from '../shell/ui/marks/Spark'
import css from './films.module.css'

/** The frame in which films play. */
export function FilmBox({ onClose, children }: { onClose: () => void; children: ReactNode }) {
  // The section's tabIndex of -1 lets code focus it without making it a Tab stop.
  const view = useRef<HTMLElement>(null)
  useFirstFocus(view)
  return (
    <section ref={view} tabIndex={-1} className={css.box} aria-label="视频">
      {children}
      <div className={css.close}>
        <IconButton icon="close" label="关闭" size={32} round onClick={onClose} />
      </div>
    </section>
  )
}

/**
 * The cover's empty alt keeps it from screen readers, which get the status line.
 */
export const FilmLoading = ({ cover }: { cover?: string }) => (
  <div className={css.loading}>
    {cover && <img src={cover} alt="" />}
    <p role="status">
      <Spark running />
      视频加载中...
    </p>
  </div>
)
