/*
 * Draws a picture, a heading and, if given, advice and a button where content is absent. `kind`
 * picks the drawing and also decides whether the notice is an alert: a failure is announced by
 * screen readers at once, an empty place is not.
 */
import { Button } from 'antd'
import type { ReactNode } from 'react'
import css from './StateNotice.module.css'

interface StateNoticeProps {
  /** "empty": nothing there yet; "failed": it could not be loaded. */
  kind: 'empty' | 'failed'
  title: string
  /** One sentence: what will be here and how it comes, or what to do. */
  advice?: ReactNode
  /**
   * While `busy`, the button shows that it is loading and takes no further clicks.
   */
  action?: { label: string; onClick: () => void; busy?: boolean }
}

/**
 * Spread onto the filled shapes of both drawings. The greys are fixed, while the accents take
 * their colour from `--ui-accent`.
 */
const shade = { fill: '#808080', fillOpacity: 0.12, stroke: '#8f8f8f', strokeWidth: 2.5 }
const line = { stroke: '#8f8f8f', strokeWidth: 4 }

/**
 * Coordinates are those of the 160 by 120 view box in `StateNotice`, which draws the shadow on the
 * ground below them at y 108. The `Record` type makes a new kind without a drawing a type error.
 */
const drawings: Record<StateNoticeProps['kind'], ReactNode> = {
  empty: (
    <>
      <path d="M42 40a6 6 0 0 1 6-6h20l8 9h36a6 6 0 0 1 6 6v43a6 6 0 0 1-6 6H48a6 6 0 0 1-6-6Z" {...shade} />
      <path d="M58 62h44M58 76h26" {...line} />
      <path
        d="M116 14c1 7 3.5 9.5 10.5 10.5C119.500 25.5 117 28 116 35c-1-7-3.5-9.5-10.500-10.5C112.5 23.5 115 21 116 14Z"
        fill="var(--ui-accent)"
      />
    </>
  ),
  failed: (
    <>
      <path d="M30 62h26M104 62h26" {...line} />
      <path
        d="M56 46h12v32H56a8 8 0 0 1-8-8V54a8 8 0 0 1 8-8ZM104 46H92v32h12a8 8 0 0 0 8-8V54a8 8 0 0 0-8-8Z"
        {...shade}
      />
      <path d="M74 34l-4-9M80 32v-10M86 34l4-9" stroke="var(--ui-accent)" strokeWidth={4} />
    </>
  ),
}

/** In place of content that isn't there. */
export const StateNotice = ({ kind, title, advice, action }: StateNoticeProps) => (
  <div className={css.state} role={kind === 'failed' ? 'alert' : undefined}>
    <svg viewBox="0 0 160 120" fill="none" strokeLinecap="round" strokeLinejoin="round" aria-hidden="true">
      <ellipse cx="80" cy="108" rx="52" ry="5" fill="#808080" fillOpacity=".14" />
      {drawings[kind]}
    </svg>
    <h2>{title}</h2>
    {advice && <p>{advice}</p>}
    {action && (
      <Button className={css.action} loading={action.busy} onClick={action.onClick}>
        {action.label}
      </Button>
    )}
  </div>
)
