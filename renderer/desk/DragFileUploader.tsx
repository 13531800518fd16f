import { useAtomValue } from 'jotai'
import { useEffect, useEffectEvent, useState } from 'react'
import { isBotMode } from '../conversationList'
import { fileIcon } from '../shell/ui/things/fileIcon'
import { holdsUsableFile } from '../uploads'
import css from './DragFileUploader.module.css'
import type { WorkbenchDesk } from './WorkbenchDesk'

/** Takes files that are dropped anywhere on the desk. */
export function DragFileUploader({ desk }: { desk: WorkbenchDesk }) {
  const [isDragging, setDragging] = useState(false)
  const isWithAgent = useAtomValue(isBotMode)

  const handleEnter = useEffectEvent(({ dataTransfer }: DragEvent) => {
    if (!isWithAgent && dataTransfer && holdsUsableFile(dataTransfer.items)) setDragging(true)
  })
  const handleDrop = useEffectEvent((event: DragEvent) => {
    const files = [...(event.dataTransfer?.files ?? [])]
    // else the browser would open the file in place of the desk
    if (files.length > 0) event.preventDefault()
    if (isDragging) void import('./forComposer').then(({ takeDropped }) => takeDropped(desk, files))
    setDragging(false)
  })
  useEffect(() => {
    const listening = new AbortController()
    const { signal } = listening
    window.addEventListener('dragenter', handleEnter, { signal })
    window.addEventListener('drop', handleDrop, { signal })
    window.addEventListener('dragover', allowDrop, { signal })
    // between the parts of the page the pointer leaves one for another
    window.addEventListener('dragleave', ({ relatedTarget }) => !relatedTarget && setDragging(false), { signal })
    return () => listening.abort()
  }, [])

  return (
    isDragging && (
      <div className={css.overlay} role="status">
        <div className={css.papers} aria-hidden="true">
          {['docx', 'pdf', 'png'].map((extension) => (
            <img key={extension} src={fileIcon(extension)} alt="" />
          ))}
        </div>
        <strong>将文件拖拽到此处上传</strong>
        <p>支持常规格式：PDF、DOC、TXT、MD、PPT、JPG、PNG、BMP、MP3、MP4、AVI</p>
        <p>文档：单个文件不超过100MB；音视频：单个文件不超过1GB</p>
        <small>*为达到推理模式最佳效果，建议单文件文本不超过16K字符</small>
      </div>
    )
  )
}

function allowDrop(event: DragEvent): void {
  if (event.dataTransfer?.types.includes('Files')) event.preventDefault()
}
