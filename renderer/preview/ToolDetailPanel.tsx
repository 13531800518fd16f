/*
 * Draws a side panel headed by a tool call's title; it keeps no state, so the parent opens and
 * closes it.
 */
import { CloseOutlined } from '@ant-design/icons'
import { Button } from 'antd'
import css from './ToolDetailPanel.module.css'

/** A tool call of a conversation, opened beside it. */
export interface ToolPreview {
  title: string
  /**
   * Other fields may have any name, and their values must be checked before use.
   */
  [field: string]: unknown
}

interface ToolDetailPanelProps {
  preview: ToolPreview
  onClose: () => void
  className?: string
}

export function ToolDetailPanel({ preview, onClose, className = '' }: ToolDetailPanelProps) {
  return (
    <section aria-label="工具详情" className={`${css.panel} ${className}`.trim()}>
      <header>
        <strong>{preview.title}</strong>
        <Button type="text" aria-label="关闭工具详情" icon={<CloseOutlined />} onClick={onClose} />
      </header>
      <p>工具详情功能尚未开放。</p>
    </section>
  )
}
