import type { MouseEvent, ReactNode } from 'react'
import { conversationTexts as texts } from '../../conversation'
import { VoicePlayIcon } from '../../speech'
import { ActionButton } from './ActionButton'
import { RetryWord } from './FailureLine'
import css from './turn.module.css'

export interface TurnActionToolbarProps {
  disabled?: boolean
  /** The conversation takes no more questions. */
  closed?: boolean
  readOnly?: boolean
  /** How the answer was rated: 1 liked, 2 disliked. */
  status?: number
  /** The answer is being read aloud. */
  playing?: boolean
  /** The voice is being fetched. */
  loading?: boolean
  /** There is no answer, only the reason why. */
  failed?: boolean
  /** Absent: there is no text. */
  onCopy?: (event: MouseEvent<HTMLElement>) => void
  /** Absent: nothing was asked, the answer came by itself. */
  onRetry?: () => void
  /** Beside that button: other ways to ask again. */
  retryMenu?: ReactNode
  /** Absent: reading aloud isn't offered. */
  onRead?: () => void
  /** Absent, as the next: can't be done with this answer. */
  onShare?: () => void
  onFeedback?: (kind: 'like' | 'dislike', event: MouseEvent<HTMLElement>) => void
  /** More buttons. */
  children?: ReactNode
}

/** What can be done with an answer. */
export function TurnActionToolbar(props: TurnActionToolbarProps) {
  const {
    disabled = false,
    closed = false,
    readOnly = false,
    status,
    playing = false,
    loading = false,
    failed = false,
  } = props
  const { onFeedback, onShare } = props
  const isRated = status === 1 || status === 2
  const retry = props.onRetry && (
    <>
      {failed ? (
        <RetryWord disabled={disabled || closed} onClick={props.onRetry} />
      ) : (
        <ActionButton action="retry" label="重新回答" disabled={disabled || closed} onClick={props.onRetry} />
      )}
      {props.retryMenu}
    </>
  )
  if (failed && readOnly) return null
  return (
    <div
      role="toolbar"
      aria-label="回答操作"
      className={css.toolbar}
      data-feedback-settled={!disabled && isRated}
      data-quiet={!failed && !playing}
      data-playback={playing ? (loading ? 'loading' : 'playing') : 'idle'}
    >
      {failed ? (
        retry
      ) : (
        <>
          {props.onCopy && <ActionButton action="copy" label="复制回答" onClick={props.onCopy} />}
          {!readOnly && onFeedback && (
            <>
              <ActionButton
                action="like"
                label="点赞"
                disabled={disabled || isRated}
                pressed={status === 1}
                onClick={(event) => onFeedback('like', event)}
              />
              <ActionButton
                action="dislike"
                label="点踩"
                disabled={disabled || isRated}
                pressed={status === 2}
                onClick={(event) => onFeedback('dislike', event)}
              />
            </>
          )}
          {props.onRead && (
            <ActionButton
              {...(playing && !loading
                ? { icon: <VoicePlayIcon isPlaying fontColor="var(--ui-accent)" /> }
                : { action: playing ? 'stop' : 'read' })}
              label={playing ? (loading ? '加载语音中...' : '停止朗读') : '朗读'}
              disabled={disabled && !playing}
              onClick={props.onRead}
            />
          )}
          {!readOnly && (
            <>
              {retry}
              {onShare && <ActionButton action="share" label={texts.botShare} disabled={disabled} onClick={onShare} />}
            </>
          )}
          {props.children}
        </>
      )}
    </div>
  )
}
