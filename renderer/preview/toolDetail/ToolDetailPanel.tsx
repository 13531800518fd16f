/*
 * Holds a tool call in a section beside the conversation. The section takes the focus when a
 * preview arrives, so that key presses reach its own handler, which can close it.
 */
import { type KeyboardEvent, useEffect, useRef } from 'react'
import { takeEscape } from '../../shell/ui/floating/takeEscape'
import css from './ToolDetail.module.css'
import { ToolDetail } from './ToolDetail'
import type { ToolPreview } from './toolPreview'

interface ToolDetailPanelProps {
  preview: ToolPreview
  onClose: () => void
  /** Places and sizes it. */
  className?: string
}

/** A tool call beside its conversation. */
export function ToolDetailPanel({ preview, onClose, className = '' }: ToolDetailPanelProps) {
  const panel = useRef<HTMLElement>(null)
  // Depends on the preview object, so another tool call takes the focus again. A section can only
  // be focused because of its `tabIndex`.
  useEffect(() => panel.current?.focus({ preventScroll: true }), [preview])

  const handleKeyDown = (event: KeyboardEvent): void => {
    if (takeEscape(event)) onClose()
  }
  return (
    <section
      ref={panel}
      tabIndex={-1}
      aria-label="工具详情"
      className={`${css.panel} ${className}`.trim()}
      onKeyDown={handleKeyDown}
    >
      <ToolDetail preview={preview} onClose={onClose} />
    </section>
  )
}
