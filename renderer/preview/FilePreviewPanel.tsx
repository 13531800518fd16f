import { useCurrentPreview } from './controller'
import css from './FilePreviewPanel.module.css'

/** Shows the current file. */
export function FilePreviewPanel({ className = '' }: { className?: string }) {
  const { fileName } = useCurrentPreview()
  return (
    <section aria-label={`文件预览：${fileName}`} className={`${css.panel} ${className}`.trim()}>
      <strong>{fileName}</strong>
      <p>文件预览功能尚未开放。</p>
    </section>
  )
}
