import type { KeyboardEvent, MouseEventHandler, PointerEvent, ReactNode, WheelEvent } from 'react'
import { Icon } from '../../shell/ui/marks/Icon'
import css from './ConversationViewport.module.css'
import { ScrollCloseRegistry } from './ScrollCloseRegistry'
import { useFollowing } from './useFollowing'

interface ConversationViewportProps {
  children: ReactNode
  className?: string
  id?: string
  /** There is nothing to scroll back to. */
  empty?: boolean
  /** Each change (another conversation, a new question) goes to the bottom and follows again. */
  followKey?: string | number
  onFollowingChange?: (following: boolean) => void
  onClickCapture?: MouseEventHandler<HTMLDivElement>
}

const leavingKeys = new Set(['ArrowUp', 'PageUp', 'Home'])

/** A scroll area that stays at the bottom while content arrives, until the user scrolls away. */
export function ConversationViewport(props: ConversationViewportProps) {
  const { children, className = '', id, empty = false, followKey, onFollowingChange, onClickCapture } = props
  const following = useFollowing(followKey, onFollowingChange)
  const { area, content, atBottom, handleScroll, handleFocus, stop, returnToBottom } = following

  const handleWheel = ({ deltaY }: WheelEvent): void => {
    if (deltaY < 0) stop()
  }
  const handlePointerDown = ({ target, currentTarget }: PointerEvent): void => {
    // the scroll bar belongs to the area itself, everything else lies inside
    if (target === currentTarget) stop()
  }
  const handleKeyDown = ({ key }: KeyboardEvent): void => {
    if (leavingKeys.has(key)) stop()
  }
  return (
    <div className={`${css.viewport} ${className}`.trim()} onClickCapture={onClickCapture}>
      <div
        ref={area}
        id={id}
        className={css.area}
        data-conversation-scroll
        onScroll={() => {
          handleScroll()
          ScrollCloseRegistry.closeAll()
        }}
        onFocus={({ target }) => handleFocus(target)}
        onWheel={handleWheel}
        onTouchStart={stop}
        onPointerDown={handlePointerDown}
        onKeyDown={handleKeyDown}
      >
        <div ref={content}>{children}</div>
      </div>
      {!atBottom && !empty && (
        <button type="button" className={css.back} title="回到底部" aria-label="回到底部" onClick={returnToBottom}>
          <Icon name="chevron" size={16} />
        </button>
      )}
    </div>
  )
}
