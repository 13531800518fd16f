/*
 * Gives a conversation a panel at its side, or over it where the layout is narrow. The panel's
 * content lives in the `useBeside` store, so other code can open it; here it is drawn, and closed
 * on Escape, when a file opens or when the conversation changes. The layout measures the width
 * that both share and passes it down.
 */
import { type KeyboardEvent, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { closeBeside, useBeside } from './beside'
import { useNonImagePreviewVisible } from './controller'
import css from './FilePreviewLayout.module.css'
import { PanelSplitter } from './PanelSplitter'
import { LEAST_BESIDE, TOOL_PANEL } from './panelWidths'
import { useElementWidth } from './useWidths'
import { takeEscape } from '../shell/ui/floating/takeEscape'
import { useFocusReturn } from '../shell/ui/floating/useFocusReturn'

interface BesidePanelProps {
  conversation: string | number
  /** CSS pixels that it shares with the conversation. */
  layoutWidth: number
}

/** What `showBeside` shows. Where there is no room for both, it covers the conversation. */
export function BesidePanel({ conversation, layoutWidth }: BesidePanelProps) {
  const section = useRef<HTMLElement>(null)
  const panel = useBeside((state) => state.panel)
  const isFileOpen = useNonImagePreviewVisible()
  // In percent. It outlasts a closed panel, because this component stays mounted and merely draws
  // nothing.
  const [width, setWidth] = useState(TOOL_PANEL.initial)
  const covers = layoutWidth < LEAST_BESIDE
  useLayoutEffect(() => useBeside.setState({ covers }), [covers])
  // Only the cleanup acts: it closes the panel when the conversation changes or this component
  // goes away.
  useEffect(() => closeBeside, [conversation])
  useEffect(() => {
    if (isFileOpen) closeBeside()
  }, [isFileOpen])
  useFocusReturn(panel !== null)
  // Each new panel takes the focus, as `handleKeyDown` hears only keys pressed inside the section.
  useEffect(() => section.current?.focus({ preventScroll: true }), [panel])
  // It stands below all hooks, which React needs in the same number at every drawing.
  if (!panel) return null

  const handleKeyDown = (event: KeyboardEvent): void => {
    if (takeEscape(event)) closeBeside()
  }
  return (
    <>
      {!covers && <PanelSplitter value={width} onChange={setWidth} />}
      <section
        ref={section}
        tabIndex={-1}
        aria-label={panel.name}
        className={covers ? css.cover : css.panel}
        style={{ flexBasis: `${width}%` }}
        onKeyDown={handleKeyDown}
      >
        {panel.element}
      </section>
    </>
  )
}

/** A conversation that can have a panel at its side. */
export function BesideLayout({
  conversation,
  children,
}: Pick<BesidePanelProps, 'conversation'> & { children: ReactNode }) {
  const layout = useRef<HTMLDivElement>(null)
  const layoutWidth = useElementWidth(layout)
  return (
    <div ref={layout} className={css.layout}>
      <div className={css.conversation}>{children}</div>
      <BesidePanel conversation={conversation} layoutWidth={layoutWidth} />
    </div>
  )
}
