import { extensionOf } from '../../utilities/fileKinds'
import { fileIcon } from './fileIcon'
import css from './FileTile.module.css'
import { IconButton } from '../marks/IconButton'

/** A file on its way: `percent` from 0 to 100 where it is known. "processing": it has arrived and is being worked on. */
export type FileTileState =
  | { kind: 'waiting' }
  | { kind: 'uploading'; percent?: number }
  | { kind: 'processing' }
  | { kind: 'failed'; reason?: string }

interface FileTileProps {
  name: string
  /** In words, also with the kind: "文档 · 38 KB". */
  size?: string
  state?: FileTileState
  /** For its icon; absent: that of its name. */
  extension?: string
  /** In a composer. */
  compact?: boolean
  disabled?: boolean
  /** Something beside it tells its whole name under the pointer and the focus. */
  hasCard?: boolean
  /** Only a file that has arrived opens. */
  onOpen?: () => void
  onRemove?: () => void
  onRetry?: () => void
}

/** What is said under a file's name. */
export function fileNote(state: FileTileState | undefined, size = ''): string {
  if (!state) return size
  if (state.kind === 'waiting') return '等待上传'
  if (state.kind === 'processing') return '解析中...'
  if (state.kind === 'failed') return state.reason || '上传失败'
  return state.percent === undefined ? '上传中' : `上传中 ${Math.round(state.percent)}%`
}

export function FileTile(props: FileTileProps) {
  const { name, size, state, compact, disabled = false, hasCard, onOpen, onRemove, onRetry } = props
  const note = fileNote(state, size)
  const face = (
    <>
      <img src={fileIcon(props.extension ?? extensionOf(name))} alt="" />
      <span>
        <strong>{name}</strong>
        {note && (
          <small data-state={state?.kind} aria-live={state && 'polite'}>
            {note}
          </small>
        )}
      </span>
    </>
  )
  return (
    <span className={css.tile} data-compact={compact} title={hasCard ? undefined : name}>
      {onOpen ? (
        <button
          type="button"
          className={css.face}
          aria-label={`预览 ${name}`}
          disabled={disabled || state !== undefined}
          onClick={onOpen}
        >
          {face}
        </button>
      ) : (
        <span className={css.face} tabIndex={hasCard ? 0 : undefined}>
          {face}
        </span>
      )}
      {onRetry && state?.kind === 'failed' && (
        <IconButton icon="reload" label={`重试上传 ${name}`} disabled={disabled} onClick={onRetry} />
      )}
      {onRemove && <IconButton icon="close" label={`移除 ${name}`} disabled={disabled} onClick={onRemove} />}
    </span>
  )
}
