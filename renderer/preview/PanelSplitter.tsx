/*
 * Draws the line by which the user resizes the panel on its right, with the pointer or the arrow
 * keys. It keeps no width itself: each move computes a clamped percentage for `onChange`, and the
 * parent returns it as `value`.
 */
import { useLayoutEffect, useRef, type KeyboardEvent, type PointerEvent } from 'react'
import css from './FilePreviewLayout.module.css'
import { clampToolWidth, TOOL_PANEL } from './panelWidths'
import { useTaskHelperSidePanel } from './sidePanel'

interface PanelSplitterProps {
  /** Percent of the layout that the panel on its right takes. */
  value: number
  onChange: (value: number) => void
}

export function PanelSplitter({ value, onChange }: PanelSplitterProps) {
  const line = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    // The cleanup writes 0 before each new value too, but both happen before painting. After
    // unmounting the 0 remains.
    useTaskHelperSidePanel.setState({ besideWidth: value })
    return () => useTaskHelperSidePanel.setState({ besideWidth: 0 })
  }, [value])

  const handleKeyDown = (event: KeyboardEvent): void => {
    // The panel is on the right, so moving the line left widens it.
    const steps: Record<string, number> = { ArrowLeft: TOOL_PANEL.step, ArrowRight: -TOOL_PANEL.step }
    const step = steps[event.key]
    if (step === undefined) return
    event.preventDefault()
    onChange(clampToolWidth(value + step))
  }
  const handlePointerMove = ({ clientX, pointerId }: PointerEvent): void => {
    const layout = line.current?.parentElement?.getBoundingClientRect()
    // Without the capture from pressing, the pointer is only passing over.
    if (!layout || !line.current?.hasPointerCapture(pointerId)) return
    // In a layout from 0 to 1000 pixels, a pointer at 600 gives 40 percent.
    onChange(clampToolWidth(((layout.right - clientX) / layout.width) * 100))
  }
  return (
    <div
      ref={line}
      role="separator"
      tabIndex={0}
      aria-label="拖拽调整预览宽度"
      aria-orientation="vertical"
      aria-valuemin={TOOL_PANEL.least}
      aria-valuemax={TOOL_PANEL.most}
      aria-valuenow={Math.round(value)}
      className={css.splitter}
      onKeyDown={handleKeyDown}
      onPointerDown={({ currentTarget, pointerId }) => currentTarget.setPointerCapture(pointerId)}
      onPointerMove={handlePointerMove}
    />
  )
}
