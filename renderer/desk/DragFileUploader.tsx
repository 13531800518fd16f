import { useAtomValue } from 'jotai'
import { useEffect, useEffectEvent, useState } from 'react'
import { currentChatId, deskModeAtom, isBotMode } from '../conversationList'
import { fileIcon } from '../shell/ui/things/fileIcon'
import { holdsUsableFile } from '../uploads'
import css from './DragFileUploader.module.css'
import type { WorkbenchDesk } from './WorkbenchDesk'

/** Takes files that are dropped anywhere on the desk. Those for the open conversation go to its composer, which stays free. */
export function DragFileUploader({ desk }: { desk: WorkbenchDesk }) {
  const [isDragging, setDragging] = useState(false)
  const isWithAgent = useAtomValue(isBotMode)
  const chatId = useAtomValue(currentChatId)
  const mode = useAtomValue(deskModeAtom)
  const composer = isDragging && mode === 'chat' && chatId !== '' ? findComposer() : undefined

  const handleEnter = useEffectEvent(({ dataTransfer }: DragEvent) => {
    if (!isWithAgent && dataTransfer && holdsUsableFile(dataTransfer.items)) setDragging(true)
  })
  const handleDrop = useEffectEvent((event: DragEvent) => {
    const files = [...(event.dataTransfer?.files ?? [])]
    // else the browser would open the file in place of the desk
    if (files.length > 0) event.preventDefault()
    if (isDragging) void import('./forComposer').then(({ takeDropped }) => takeDropped(desk, files))
  })
  useEffect(() => {
    const listening = new AbortController()
    const { signal } = listening
    window.addEventListener('dragenter', handleEnter, { signal })
    window.addEventListener('drop', handleDrop, { signal })
    // whoever takes the files keeps that from the window
    window.addEventListener('drop', () => setTimeout(() => setDragging(false)), { signal, capture: true })
    window.addEventListener('dragover', allowDrop, { signal })
    // between the parts of the page the pointer leaves one for another
    window.addEventListener('dragleave', ({ relatedTarget }) => !relatedTarget && setDragging(false), { signal })
    return () => listening.abort()
  }, [])

  return (
    isDragging && (
      <div className={css.overlay} role="status" style={composer && { clipPath: allBut(composer) }}>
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

const findComposer = (): DOMRect | undefined =>
  [...document.querySelectorAll('[data-takes-files]')].find((box) => box.checkVisibility())?.getBoundingClientRect()

/** Where a shape is cut out, the pointer reaches what lies below. */
const allBut = ({ left, top, right, bottom }: DOMRect): string =>
  `path(evenodd, "M0 0H${innerWidth}V${innerHeight}H0Z M${left} ${top}H${right}V${bottom}H${left}Z")`

function allowDrop(event: DragEvent): void {
  if (event.dataTransfer?.types.includes('Files')) event.preventDefault()
}
