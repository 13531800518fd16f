import { useEffect, useRef } from 'react'
import { closePreviewTab, useCurrentPreview, usePreviewTabs } from './controller'
import css from './FilePreviewPanel.module.css'
import { FileView } from './FileView'

/** Shows the current file. The others keep their place until their tab closes. */
export function FilePreviewPanel({ className = '' }: { className?: string }) {
  const { fileName, tabId } = useCurrentPreview()
  const tabs = usePreviewTabs()
  const section = useRef<HTMLElement>(null)
  useEffect(() => {
    // who opens files with the keyboard goes on with it there
    const { activeElement } = document
    if (activeElement?.matches('button:focus-visible, a:focus-visible')) section.current?.focus()
  }, [tabId])
  return (
    <section
      ref={section}
      tabIndex={-1}
      aria-label={`文件预览：${fileName}`}
      className={`${css.panel} ${className}`.trim()}
    >
      {tabs.map((tab) => (
        <div key={tab.tabId} className={css.tab} inert={tab.tabId !== tabId}>
          <FileView
            file={tab.file}
            openings={tab.openings}
            isBehind={tab.tabId !== tabId}
            onCancel={() => closePreviewTab(tab.tabId)}
          />
        </div>
      ))}
    </section>
  )
}
