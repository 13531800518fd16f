import { useCurrentPreview, usePreviewTabs } from './controller'
import css from './FilePreviewPanel.module.css'
import { FileView } from './FileView'

/** Shows the current file. The others keep their place until their tab closes. */
export function FilePreviewPanel({ className = '' }: { className?: string }) {
  const { fileName, tabId } = useCurrentPreview()
  const tabs = usePreviewTabs()
  return (
    <section aria-label={`文件预览：${fileName}`} className={`${css.panel} ${className}`.trim()}>
      {tabs.map((tab) => (
        <div key={tab.tabId} className={css.tab} inert={tab.tabId !== tabId}>
          <FileView file={tab.file} />
        </div>
      ))}
    </section>
  )
}
