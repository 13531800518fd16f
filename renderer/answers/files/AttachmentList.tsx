/*
 * Lists the files of a question, each as a picture tile if its record has an image address that
 * loads, otherwise as a chip. The chip's picture address is asked for when its card is about to
 * show, and a click asks for links and hands them to the preview. Both ways go through findLinks,
 * so they can share one running request.
 */
import { useRef, useState } from 'react'
import type { Fields } from '../../conversation'
import { openPreview } from '../../preview'
import { isCancelled } from '../../shell/api'
import { popups } from '../../shell/popups'
import { PictureTile } from '../../shell/ui/things/PictureTile'
import { AttachmentChip, isImageAttachment } from './AttachmentChip'
import css from './AttachmentList.module.css'
import { type ArtifactLinks, directArtifactLinks, resolveArtifactLinks } from './artifactLinks'
import { artifactExtension, fieldOf, formatArtifactSize } from './fileEntries'

interface AttachmentListProps {
  attachments?: readonly Fields[]
  readOnly?: boolean
}

/** The files that went with a question. */
export function AttachmentList({ attachments = [], readOnly = false }: AttachmentListProps) {
  if (attachments.length === 0) return null
  return (
    <ul aria-label="附件" className={css.list}>
      {attachments.map((item, index) => (
        <li key={index}>
          <TaskAttachmentItem item={item} readOnly={readOnly} />
        </li>
      ))}
    </ul>
  )
}

const PICTURE_NAMES = [
  'thumbnailUrl',
  'thumbnail_url',
  'previewUrl',
  'preview_url',
  'fileUrl',
  'url',
  'attachmentUrl',
  'downloadUrl',
]

/** One of them. Where it lies may have to be asked for. */
function TaskAttachmentItem({ item, readOnly }: { item: Fields; readOnly: boolean }) {
  const name = fieldOf(item, 'filename', 'fileName', 'name') || 'attachment'
  const mimeType = fieldOf(item, 'mimeType', 'contentType')
  const storageKey = fieldOf(item, 'storageKey', 'storage_key')
  const [found, setFound] = useState('')
  // Holds the address that failed, not a flag: when the record brings another address, the tile
  // gets a new try.
  const [broken, setBroken] = useState('')
  const ownAddress = fieldOf(item, ...PICTURE_NAMES)
  const address = ownAddress || found
  const ext = artifactExtension(name, mimeType, address || storageKey)
  const pending = useRef<Promise<ArtifactLinks>>(undefined)

  const findLinks = (): Promise<ArtifactLinks> => {
    const { previewUrl, downloadUrl } = directArtifactLinks(item)
    // With no key and no direct link, the record may still have an address under a name that
    // directArtifactLinks does not read, such as fileUrl. It then serves for both links.
    if (!storageKey && !previewUrl && !downloadUrl)
      return Promise.resolve({ previewUrl: address, downloadUrl: address })
    // A click during the search joins it instead of asking twice. Once it has settled the field is
    // emptied, so a later click asks for fresh links and a failure is not kept.
    return (pending.current ??= resolveArtifactLinks(item, name).finally(() => (pending.current = undefined)))
  }
  const handlePrepare = (): void => {
    // Only a picture with a key and no address yet is worth a request. A found address fills
    // "address", so resting on the chip again asks nothing more.
    if (address || !storageKey || !isImageAttachment(name, mimeType)) return
    findLinks().then(
      ({ previewUrl }) => setFound(previewUrl),
      // the card does without its picture
      () => {},
    )
  }
  const open = async (): Promise<void> => {
    try {
      const fileKey = storageKey || fieldOf(item, 'fileId')
      // A missing, unreadable or zero size becomes undefined.
      const bytes = Number(item.bytes ?? item.size) || undefined
      await openPreview({ fileKey, name, ext, bytes, ...(await findLinks()) })
    } catch (error) {
      if (!isCancelled(error))
        void popups.message.error((error instanceof Error && error.message) || '获取文件链接失败')
    }
  }
  const handleOpen = !readOnly && (address || storageKey) ? () => void open() : undefined
  // what is found while the pointer rests on it shows in its card: nothing grows under the pointer
  if (ownAddress && ownAddress !== broken && isImageAttachment(name, mimeType)) {
    // The error event of an image does not bubble, so the wrapper has to catch it in the capture
    // phase. The failed address then leads to the chip below.
    return (
      <span onErrorCapture={() => setBroken(ownAddress)}>
        <PictureTile name={name} source={ownAddress} onOpen={handleOpen} />
      </span>
    )
  }
  return (
    <AttachmentChip
      name={name}
      mimeType={mimeType}
      imageUrl={address}
      size={[ext.toUpperCase(), formatArtifactSize(item)].filter(Boolean).join(' · ')}
      onPrepare={handlePrepare}
      onOpen={handleOpen}
    />
  )
}
