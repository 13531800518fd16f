/*
 * Shows a file as a tile with its icon, its name and a small note. The state decides what the note
 * says and whether a retry can be offered; a callback that is left out takes its button away, and
 * without `onOpen` the face is a plain span.
 */
import { fileIcon } from './fileIcon'
import css from './FileTile.module.css'
import { IconButton } from './IconButton'

/** A file on its way: `percent` from 0 to 100 where it is known. */
export type FileTileState = { kind: 'uploading'; percent?: number } | { kind: 'failed'; reason?: string }

interface FileTileProps {
  name: string
  /** In words, also with the kind: "文档 · 38 KB". */
  size?: string
  state?: FileTileState
  /** In a composer. */
  compact?: boolean
  onOpen?: () => void
  onRemove?: () => void
  onRetry?: () => void
}

/**
 * An empty reason falls back to the general text because of `||`. Percent is compared with
 * undefined, so 0 still shows as "0%", and 41.6 becomes "42%".
 */
function describe(state: FileTileState | undefined, size: string): string {
  if (!state) return size
  if (state.kind === 'failed') return state.reason || '没能上传'
  return state.percent === undefined ? '正在上传' : `正在上传 · ${Math.round(state.percent)}%`
}

export function FileTile({ name, size = '', state, compact = false, onOpen, onRemove, onRetry }: FileTileProps) {
  // "Plan.PDF" gives "pdf"; a name without a dot, or whose ending has other characters than ASCII
  // letters, digits and underscores, gives "".
  const extension = /\.(\w+)$/.exec(name)?.[1]?.toLowerCase() ?? ''
  const note = describe(state, size)
  const face = (
    <>
      <img src={fileIcon(extension)} alt="" />
      <span>
        <strong>{name}</strong>
        {note && <small data-state={state?.kind}>{note}</small>}
      </span>
    </>
  )
  return (
    <div className={css.tile} data-compact={compact || undefined} title={name}>
      {onOpen ? (
        <button type="button" className={css.face} onClick={onOpen}>
          {face}
        </button>
      ) : (
        <span className={css.face}>{face}</span>
      )}
      {onRetry && state?.kind === 'failed' && <IconButton icon="reload" label={`重试上传${name}`} onClick={onRetry} />}
      {onRemove && <IconButton icon="close" label={`移除${name}`} onClick={onRemove} />}
    </div>
  )
}
