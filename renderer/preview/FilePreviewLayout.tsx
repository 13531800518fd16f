/*
 * Lays a conversation out with a file preview, a tool call or a beside panel next to it. Files and
 * the beside panel live in shared stores, the tool call in state of this component. Opening a tool
 * call closes the other two, and when one of those opens the tool call is dropped. The width for
 * files is worked out here and shared with the side panel store and the title bar.
 */
import { useCallback, useLayoutEffect, useRef, useState, type ReactNode } from 'react'
import { closeBeside, useBeside } from './beside'
import { BesidePanel } from './BesideLayout'
import {
  closeAllPreviews,
  type PreviewPlace,
  useCurrentPreview,
  useIsPreviewPlace,
  useNonImagePreviewVisible,
} from './controller'
import { PanelHeader } from '../shell/ui/floating/PanelHeader'
import { useFocusReturn } from '../shell/ui/floating/useFocusReturn'
import { FilePreviewPanel } from './FilePreviewPanel'
import { PreviewProvider } from './PreviewProvider'
import { useTaskHelperSidePanel } from './sidePanel'
import { ToolDetailPanel } from './toolDetail/ToolDetailPanel'
import type { ToolPreview } from './toolDetail/toolPreview'
import css from './FilePreviewLayout.module.css'
import { PanelSplitter } from './PanelSplitter'
import { filePreviewWidth, TOOL_PANEL } from './panelWidths'
import { useElementWidth, useWindowWidth } from './useWidths'
import { usePreviewKeys, useTitlebarMirror } from './usePreviewPanel'

interface FilePreviewLayoutProps {
  conversationKey: string | number
  place?: PreviewPlace
  /** Outside the desk no title bar draws the files' names and buttons. */
  hasOwnHeader?: boolean
  /** Draws the conversation column. */
  children: (openToolPreview: (preview: ToolPreview) => void) => ReactNode
}

/** A conversation with a panel at its side for the files and tool calls that are opened from it. */
export function FilePreviewLayout({
  conversationKey,
  place = 'conversation',
  hasOwnHeader,
  children,
}: FilePreviewLayoutProps) {
  const layout = useRef<HTMLDivElement>(null)
  const layoutWidth = useElementWidth(layout)
  const windowWidth = useWindowWidth()
  const { collapsed, expanded } = useTaskHelperSidePanel()
  const isForward = useIsPreviewPlace(place)
  // Several places may be mounted at once; the open file is drawn only by the one that is in
  // front.
  const fileOpen = useNonImagePreviewVisible() && isForward
  const { visible, fileName } = useCurrentPreview()
  // The conversation is kept with the call, so that a call from another one can be recognised.
  const [tool, setTool] = useState<{ conversation: string | number; preview: ToolPreview } | null>(null)
  // In percent of the layout, while `fileWidth` is a number that React writes as pixels.
  const [toolWidth, setToolWidth] = useState(TOOL_PANEL.initial)

  const fileWidth = filePreviewWidth(layoutWidth, expanded ? windowWidth : null)
  useLayoutEffect(() => {
    // A layout that lies behind must not overwrite the width of the one in front.
    if (isForward) useTaskHelperSidePanel.setState({ displayWidth: fileWidth })
  }, [fileWidth, isForward])
  useTitlebarMirror(fileOpen, fileWidth)
  usePreviewKeys(fileOpen)

  const hasBeside = useBeside(({ panel }) => panel !== null)
  // whoever comes back to a conversation finds it closed
  const isElsewhere = tool !== null && tool.conversation !== conversationKey
  // Setting state while drawing makes React draw again before anything is shown. The second pass
  // finds `tool` null, so it doesn't loop.
  if (tool && ((visible && isForward) || hasBeside || isElsewhere)) setTool(null)

  // the same function while the conversation is: answers redraw when it changes
  const openToolPreview = useCallback(
    (preview: ToolPreview): void => {
      // Both must close along with the opening: a panel left at the side would make the next
      // drawing drop the new tool call at once.
      closeAllPreviews()
      closeBeside()
      setTool({ conversation: conversationKey, preview })
    },
    [conversationKey],
  )
  // The pass that resets `tool` above still runs to its end with the old value, and this keeps a
  // call of another conversation out of it.
  const openTool = tool?.conversation === conversationKey ? tool.preview : null
  // A collapsed file is still mounted but hidden, so for the focus it counts as closed.
  useFocusReturn((fileOpen && !collapsed) || openTool !== null)
  return (
    <PreviewProvider conversation={conversationKey} place={place}>
      <div ref={layout} className={css.layout}>
        <div className={css.conversation} hidden={fileOpen && expanded && !collapsed}>
          {children(openToolPreview)}
        </div>
        {fileOpen && (
          <div className={css.panel} hidden={collapsed} style={{ flexBasis: fileWidth }}>
            <div className={css.file} style={{ width: fileWidth }}>
              {hasOwnHeader && <PanelHeader title={fileName} onClose={closeAllPreviews} />}
              <FilePreviewPanel className={css.fill} />
            </div>
          </div>
        )}
        {openTool && (
          <>
            <PanelSplitter value={toolWidth} onChange={setToolWidth} />
            <div className={css.panel} style={{ flexBasis: `${toolWidth}%` }}>
              <ToolDetailPanel className={css.fill} preview={openTool} onClose={() => setTool(null)} />
            </div>
          </>
        )}
        {/* it belongs to the conversation, also while that lies behind */}
        {place === 'conversation' && <BesidePanel conversation={conversationKey} layoutWidth={layoutWidth} />}
      </div>
    </PreviewProvider>
  )
}
