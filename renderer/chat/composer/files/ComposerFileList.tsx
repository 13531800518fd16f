import { useAtomValue } from 'jotai'
import { memo } from 'react'
import { artifactExtension, AttachmentChip } from '../../../answers'
import { FILE_STATUS, type UploadFileRecord } from '../../../../shared/files'
import { openPreviewQuietly } from '../../../preview'
import type { FileTileState } from '../../../shell/ui/things/FileTile'
import { attachedFilesAtom, keyOf, removeAttachment, retryOf, uploadTexts, useProcessing } from '../../../uploads'
import type { ControlProps } from '../places'
import css from './files.module.css'
import { PictureStrip } from './PictureStrip'

/** Files and pictures of the next question. */
export function ComposerFileList({ chat, disabled, input }: ControlProps) {
  const files = useAtomValue(attachedFilesAtom)
  useProcessing()
  const isAsked = Boolean(chat.conversationStarted)
  return (
    <div role="group" aria-label="附件" className={css.attachments} data-composer-attachments>
      {files.map((file) => (
        <File key={keyOf(file)} file={file} disabled={disabled} isAsked={isAsked} />
      ))}
      <PictureStrip disabled={disabled} input={input} />
    </div>
  )
}

/** From here on the service works on it. */
const SENT = 0.9

function stateOf({ uploadStatus, fileStatus, progress, errorMsg }: UploadFileRecord): FileTileState | undefined {
  const status = uploadStatus ?? fileStatus
  if (status === FILE_STATUS.SUCCESS) return undefined
  if (status === FILE_STATUS.FAIL) return { kind: 'failed', reason: errorMsg || uploadTexts.fileFail }
  if (status !== FILE_STATUS.UPLOAD) return { kind: 'waiting' }
  return progress >= SENT ? { kind: 'processing' } : { kind: 'uploading', percent: progress * 100 }
}

interface FileProps extends Pick<ControlProps, 'disabled'> {
  file: UploadFileRecord
  isAsked: boolean
}

/** While one of a hundred files uploads, the others aren't drawn. */
const File = memo(function File({ file, disabled, isAsked }: FileProps) {
  const { fileName, fileUrl, fileSize } = file
  const open = (): Promise<void> =>
    openPreviewQuietly({
      name: fileName,
      ext: artifactExtension(fileName, '', fileUrl),
      previewUrl: fileUrl,
      downloadUrl: fileUrl,
    })
  return (
    <AttachmentChip
      name={fileName || '附件'}
      imageUrl={fileUrl}
      size={fileSize}
      state={stateOf(file)}
      disabled={disabled}
      onOpen={fileUrl ? () => void open() : undefined}
      onRemove={() => removeAttachment(file, isAsked)}
      onRetry={retryOf(file)}
    />
  )
})
