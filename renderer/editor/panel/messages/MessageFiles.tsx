/*
 * Draws the files of an answer as a list of tiles, with a button to save each one that has a web
 * address. A message that is only files goes through the same list, and shows a placeholder when
 * it holds none.
 */
import { saveArtifactFileQuietly, showPictures } from '../../../preview'
import { isWebAddress, openLink } from '../../../shell/openLink'
import { IconButton } from '../../../shell/ui/marks/IconButton'
import { FileTile } from '../../../shell/ui/things/FileTile'
import { sizeInWords } from '../../../shell/utilities/fileSize'
import type { ChatAttachment } from '../../chat/EditorChatMessage'
import { getMimeTypeLabel, isPreviewableMimeType } from './mimeTypes'
import css from './messages.module.css'
import { Missing } from './Missing'
import type { MessageProps } from './types'

/** An answer that is only a file. */
export const FileMessage = ({ message: { content } }: MessageProps) =>
  content.attachments?.length ? <MessageFiles files={content.attachments} /> : <Missing>[文件内容缺失]</Missing>

/** The files that came with an answer. */
export const MessageFiles = ({ files = [] }: { files?: readonly ChatAttachment[] }) =>
  files.length > 0 && (
    <ul className={css.files} aria-label="文件">
      {files.map((file, index) => (
        <li key={index}>
          <MessageFile file={file} />
        </li>
      ))}
    </ul>
  )

function MessageFile({ file }: { file: ChatAttachment }) {
  // These defaults fill in for undefined alone; an empty address then fails the web check below,
  // which leaves a tile without actions.
  const { url = '', contentType = 'application/octet-stream', contentLength = 0 } = file
  const name = file.fileName || file.title || '未知文件'
  // An unknown size gives false, which the filter below drops, so the line reads "PDF" without a
  // stray separator.
  const size = contentLength > 0 && sizeInWords(contentLength, { most: 'GB' })
  const hasAddress = isWebAddress(url)
  // Handed to the tile only for web addresses of previewable kinds: an "application/zip" can be
  // saved but not opened.
  const open = (): void => (contentType.startsWith('image/') ? showPictures([{ url, fileName: name }]) : openLink(url))
  return (
    <>
      <FileTile
        name={name}
        size={[size, getMimeTypeLabel(contentType)].filter(Boolean).join(' · ')}
        onOpen={hasAddress && isPreviewableMimeType(contentType) ? open : undefined}
      />
      {hasAddress && (
        <IconButton icon="download" label={`下载 ${name}`} onClick={() => void saveArtifactFileQuietly(url, name)} />
      )}
    </>
  )
}
