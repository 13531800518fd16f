/*
 * Shows a picture or film as a tile, with its upload state laid over it and buttons to open, retry
 * and remove. The state is turned into words by `fileNote`, shared with `FileTile`; a known
 * percentage is drawn as a progress bar instead.
 */
import { IconButton } from '../marks/IconButton'
import { ProgressBar } from '../marks/ProgressBar'
import { fileNote, type FileTileState } from './FileTile'
import css from './PictureTile.module.css'
import { RemoveButton } from './RemoveButton'
import { useSource } from './useSource'

interface PictureTileProps {
  name: string
  /** A file of this machine, or an address. */
  source: string | Blob
  isFilm?: boolean
  state?: FileTileState
  disabled?: boolean
  /**
   * Unlike in `FileTile`, a pending state doesn't block opening; only `disabled` does.
   */
  onOpen?: () => void
  onRemove?: () => void
  onRetry?: () => void
}

/** A picture or a film that goes along with something, also while it is on its way. */
export function PictureTile({
  name,
  source,
  isFilm = false,
  state,
  disabled,
  onOpen,
  onRemove,
  onRetry,
}: PictureTileProps) {
  // This ref sets `src` itself, so the elements below have none. A Blob gets an object URL when
  // the element attaches, and it is revoked when the element goes or the source changes.
  const shown = useSource(source, isFilm ? '#t=1' : '')
  const note = fileNote(state)
  // Inside a button the picture has an empty `alt`, because the button's label already says the
  // name.
  const face = isFilm ? <video ref={shown} muted preload="metadata" /> : <img ref={shown} alt={onOpen ? '' : name} />
  return (
    <span className={css.tile} data-state={state?.kind} title={note ? `${name}\n${note}` : name}>
      {onOpen ? (
        <button type="button" className={css.face} aria-label={`预览 ${name}`} disabled={disabled} onClick={onOpen}>
          {face}
        </button>
      ) : (
        <span className={css.face}>{face}</span>
      )}
      {state?.kind === 'uploading' && state.percent !== undefined ? (
        <ProgressBar className={css.progress} label={`${name} 上传进度`} progress={state.percent / 100} />
      ) : (
        note && (
          <small className={css.note} role="status">
            {/* there is no room for the reason, which its title tells */}
            {state?.kind === 'failed' ? fileNote({ kind: 'failed' }) : note}
          </small>
        )
      )}
      {state?.kind === 'failed' && onRetry && (
        <span className={css.retry}>
          <IconButton icon="reload" label={`重试上传 ${name}`} disabled={disabled} onClick={onRetry} />
        </span>
      )}
      {onRemove && <RemoveButton label={`移除 ${name}`} disabled={disabled} onClick={onRemove} />}
    </span>
  )
}
