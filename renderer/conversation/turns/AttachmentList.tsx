/*
 * Shows the files of a turn as a list: pictures as images, other files as an icon with name and
 * size. Each entry becomes a link when its download address is an http or https one. Without files
 * nothing is rendered, so no empty labelled list is left in the page.
 */
import type { TurnAttachment } from '../attachments'
import { fileIcon } from '../../shell/ui/fileIcon'
import css from './AttachmentList.module.css'

/** The files of a question or an answer. */
export function AttachmentList({ attachments }: { attachments: readonly TurnAttachment[] }) {
  if (attachments.length === 0) return null
  return (
    <ul aria-label="附件" className={css.list}>
      {attachments.map((attachment, position) => (
        <li key={`${attachment.previewUrl}${position}`}>
          <Attachment {...attachment} />
        </li>
      ))}
    </ul>
  )
}

function Attachment({ filename, previewUrl, downloadUrl, contentType, fileSize }: TurnAttachment) {
  // `a.tar.GZ` gives `gz`. A name without a dot gives an empty text, and then `contentType` alone
  // decides whether it is a picture.
  const extension = /\.(\w+)$/.exec(filename)?.[1]?.toLowerCase() ?? ''
  const isPicture = contentType.startsWith('image/') || PICTURES.has(extension)
  const face =
    isPicture && isWebAddress(previewUrl) ? (
      <img className={css.picture} src={previewUrl} alt={filename} loading="lazy" />
    ) : (
      <span className={css.file}>
        <img src={fileIcon(extension)} alt="" />
        <span className={css.name}>{filename}</span>
        {fileSize && <small>{fileSize}</small>}
      </span>
    )
  if (!isWebAddress(downloadUrl)) return face
  return (
    <a href={downloadUrl} target="_blank" rel="noopener" title={filename}>
      {face}
    </a>
  )
}

const PICTURES = new Set(['png', 'jpg', 'jpeg', 'gif', 'webp', 'bmp', 'svg'])

const isWebAddress = (address: string): boolean => /^https?:\/\//i.test(address)
