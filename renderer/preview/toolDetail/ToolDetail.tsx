import { lazy, Suspense } from 'react'
import { PanelHeader } from '../../shell/ui/floating/PanelHeader'
import css from './ToolDetail.module.css'
import type { ToolPreview } from './toolPreview'

/** Draws Markdown, which the page has no need of before something is opened. */
const ToolPreviewBody = lazy(async () => ({ default: (await import('./ToolPreviewBody')).ToolPreviewBody }))

interface ToolDetailProps {
  preview: ToolPreview
  onClose: () => void
}

/** What a tool call did, under its title. */
export const ToolDetail = ({ preview, onClose }: ToolDetailProps) => (
  <>
    <PanelHeader title={toolPreviewTitle(preview)} closeLabel="关闭工具详情" onClose={onClose}>
      <span className={css.status} data-failed={preview.isError || undefined}>
        {preview.statusText}
      </span>
    </PanelHeader>
    <Suspense>
      <ToolPreviewBody key={preview.title + preview.detail} preview={preview} />
    </Suspense>
  </>
)

const WRITING = /^(?:正在写入文件|正在创建并写入文件)[\s:：]*(?:write_file|create_file)?$/i

export function toolPreviewTitle({ title }: ToolPreview): string {
  const shown = title.trim()
  return WRITING.test(shown) ? '正在写入文件' : shown
}
