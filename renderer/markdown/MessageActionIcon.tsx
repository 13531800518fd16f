/*
 * Draws the line icon of one message action as an inline SVG. The shapes sit in one table whose
 * keys are also the accepted action names, so the lookup needs no fallback. Strokes take the
 * colour of the surrounding text.
 */
import type { ReactNode } from 'react'

const thumb = 'M6.5 9 9.6 3.3c1.2 0 2 .9 1.8 2.1L11 8h3.9c1.1 0 1.9 1 1.6 2.1l-1.2 4.7a1.6 1.6 0 0 1-1.6 1.2H6.5Z'
/**
 * The second stroke begins on the hand's left edge at 6.5 9 and goes round to 6.5 16. The dislike
 * icon mirrors this element with y = 20 - y, so 9 lands on 11.
 */
const like = <path d={`${thumb}M6.5 9H3.8v7h2.7`} />

/** Drawn on a grid of 20 × 20. */
const shapes = {
  copy: (
    <path d="M7.5 7.5h7.5a1.5 1.5 0 0 1 1.5 1.5v6a1.5 1.5 0 0 1-1.5 1.5H9A1.5 1.5 0 0 1 7.5 15ZM12.5 7.5V5A1.5 1.5 0 0 0 11 3.5H5A1.5 1.5 0 0 0 3.5 5v6A1.5 1.5 0 0 0 5 12.5h2.5" />
  ),
  like,
  dislike: <g transform="matrix(1 0 0 -1 0 20)">{like}</g>,
  read: <path d="M3.5 7.8h2.6L10 4.5v11l-3.9-3.3H3.5ZM12.8 7.5a3.5 3.5 0 0 1 0 5M14.9 5.3a6.6 6.6 0 0 1 0 9.4" />,
  stop: (
    <path d="M6.5 5h7A1.5 1.5 0 0 1 15 6.5v7a1.5 1.5 0 0 1-1.5 1.5h-7A1.5 1.5 0 0 1 5 13.5v-7A1.5 1.5 0 0 1 6.5 5Z" />
  ),
  retry: <path d="M15.8 8.2A6.2 6.2 0 1 0 16.2 10.8M16.3 4.2v4.1h-4.1" />,
  share: <path d="M11.3 4.2 16.8 9.5l-5.5 5.3v-3.1C7.5 11.6 5 12.8 3.2 15.6c.3-4.6 3-7.7 8.1-8.2Z" />,
  favorite: (
    <path d="m10 3.4 2 4.2 4.600.6-3.400 3.200.900 4.600-4.100-2.300-4.100 2.300.900-4.600-3.400-3.200 4.600-.600Z" />
  ),
  edit: <path d="M4 16l.8-3.4L13.3 4a1.4 1.4 0 0 1 2 0l.7.7a1.4 1.4 0 0 1 0 2L7.4 15.2Z" />,
} satisfies Record<string, ReactNode>

/**
 * Follows the table: `satisfies` keeps its exact keys, where a Record annotation would widen them
 * to string.
 */
export type MessageAction = keyof typeof shapes

/** The icon of an action on one message, filled when the action is in force. The button around it carries the name. */
export function MessageActionIcon({ action, active = false }: { action: MessageAction; active?: boolean }) {
  // For other actions `active` changes nothing here.
  const isFilled = active && (action === 'like' || action === 'dislike')
  return (
    <svg
      width={18}
      height={18}
      viewBox="0 0 20 20"
      fill={isFilled ? 'currentColor' : 'none'}
      stroke="currentColor"
      strokeWidth={1.5}
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden="true"
      focusable="false"
    >
      {shapes[action]}
    </svg>
  )
}
