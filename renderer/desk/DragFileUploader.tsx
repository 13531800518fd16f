import { useAtomValue } from 'jotai'
import { useEffect, useEffectEvent, useState } from 'react'
import { buttonsInfo } from '../conversation'
import { isBotMode } from '../conversationList'
import { eventBus } from '../shell/eventBus'
import { popups } from '../shell/popups'
import { fileIcon } from '../shell/ui/things/fileIcon'
import { chatUploads, holdsUsableFile, isUsableFile } from '../uploads'
import css from './DragFileUploader.module.css'
import type { WorkbenchDesk } from './WorkbenchDesk'

/** Takes files that are dropped anywhere on the desk. */
export function DragFileUploader({ desk }: { desk: WorkbenchDesk }) {
  const [isDragging, setDragging] = useState(false)
  const isWithAgent = useAtomValue(isBotMode)
  const { buttonsName } = useAtomValue(buttonsInfo)

  const takeFiles = (dropped: File[]): void => {
    const files = dropped.filter(isUsableFile)
    for (const file of dropped) {
      if (!files.includes(file)) void popups.message.error(`不支持 "${file.name}" 类型上传`)
    }
    const [first] = files
    if (!first) return
    if (desk.surface === 'space') return desk.keepFiles(files)
    if (buttonsName === 'help_read') {
      if (files.every(({ name }) => /\.pdf$/i.test(name))) chatUploads('Reading').pick(files)
      else void popups.message.warning('阅读理解仅支持上传 PDF 文件')
      return
    }
    if (buttonsName !== 'answer_question') return desk.takeFiles(files, 'AllFiles')
    const isPicture = files.length === 1 && /\.(jpe?g|png|bmp|webp)$/i.test(first.name)
    if (isPicture) eventBus.emit('drag-upload-image-for-math', first)
    else void popups.message.warning('解题答疑仅支持上传单张图片')
  }

  const handleEnter = useEffectEvent(({ dataTransfer }: DragEvent) => {
    if (!isWithAgent && dataTransfer && holdsUsableFile(dataTransfer.items)) setDragging(true)
  })
  const handleDrop = useEffectEvent((event: DragEvent) => {
    const files = [...(event.dataTransfer?.files ?? [])]
    // else the browser would open the file in place of the desk
    if (files.length > 0) event.preventDefault()
    if (isDragging) takeFiles(files)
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
