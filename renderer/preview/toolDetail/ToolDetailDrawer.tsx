import { Drawer } from 'antd'
import { ToolDetail } from './ToolDetail'
import type { ToolPreview } from './toolPreview'

interface ToolDetailDrawerProps {
  preview: ToolPreview | undefined
  onClose: () => void
}

/** A tool call over the page, where nothing can open beside the conversation. In narrow windows it takes all the width. */
export const ToolDetailDrawer = ({ preview, onClose }: ToolDetailDrawerProps) =>
  preview && (
    <Drawer
      open
      placement="right"
      size="max(min(720px, 56vw), min(360px, 100vw))"
      zIndex={1400}
      mask={false}
      closable={false}
      destroyOnHidden
      aria-label="工具详情"
      styles={{ body: { display: 'flex', flexDirection: 'column', padding: 0 } }}
      onClose={onClose}
    >
      <ToolDetail preview={preview} onClose={onClose} />
    </Drawer>
  )
