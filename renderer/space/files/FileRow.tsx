/*
 * Draws one file as a row: tick box, icon, name, state, size, date and buttons. What the row
 * offers follows from the record alone. Only a ready file can be ticked or asked about, only one
 * with a URL can be opened, and the last button cancels or deletes depending on whether the file
 * is still uploading. Every handler gets the whole record back, so a list can hand the same
 * functions to all its rows.
 */
import { memo } from 'react'
import { FILE_STATUS, type UploadFileRecord } from '../../../shared/files'
import { fileIcon } from '../../shell/ui/things/fileIcon'
import { IconButton } from '../../shell/ui/marks/IconButton'
import { ProgressBar } from '../../shell/ui/marks/ProgressBar'
import { Row } from '../../shell/ui/rows/Row'
import { extensionOf } from '../../shell/utilities/fileKinds'
import { formatReaderDate } from '../reading/readerTexts'
import css from '../space.module.css'
import { isProcessing, isReady } from './fileList'

interface FileRowProps {
  file: UploadFileRecord
  ticked: boolean
  /**
   * The handlers must keep their identity between renders, or memo draws every row again at each
   * step of an upload.
   */
  onTick: (file: UploadFileRecord) => void
  onOpen: (file: UploadFileRecord) => void
  onAsk: (file: UploadFileRecord) => void
  onRemove: (file: UploadFileRecord) => void
}

/** While one file uploads, the others aren't drawn. */
export const FileRow = memo(function FileRow({ file, ticked, onTick, onOpen, onAsk, onRemove }: FileRowProps) {
  const { fileName, fileUrl, fileSize, createTime } = file
  // A file with the status UPLOAD may already have an id from the service. It then counts as
  // processing, and its button says delete instead of cancel.
  const isUploading = file.uploadStatus <= FILE_STATUS.UPLOAD && !isProcessing(file)
  return (
    <Row
      before={
        <input
          type="checkbox"
          aria-label={`选择${fileName}`}
          checked={ticked}
          disabled={!isReady(file)}
          onChange={() => onTick(file)}
        />
      }
      icon={<img src={fileIcon(extensionOf(fileName))} alt="" />}
      title={<span title={fileName}>{fileName}</span>}
      note={<FileState file={file} isUploading={isUploading} />}
      selected={ticked}
      end={
        <span className={css.facts}>
          <span>{fileSize}</span>
          <time>{createTime && formatReaderDate(createTime)}</time>
        </span>
      }
      actions={
        <>
          {isReady(file) && <IconButton icon="chat" label={`就${fileName}提问`} onClick={() => onAsk(file)} />}
          <IconButton
            icon={isUploading ? 'close' : 'trash'}
            label={`${isUploading ? '取消上传' : '删除'}${fileName}`}
            onClick={() => onRemove(file)}
          />
        </>
      }
      onOpen={fileUrl ? () => onOpen(file) : undefined}
    />
  )
})

/**
 * Failure is tested first, so it wins over any progress. A progress of 0.426 reads as 43%. A ready
 * file gets no note.
 */
function FileState({ file, isUploading }: { file: UploadFileRecord; isUploading: boolean }) {
  const { uploadStatus, progress, errorMsg } = file
  if (uploadStatus === FILE_STATUS.FAIL) return <span className={css.failed}>{errorMsg || '上传失败'}</span>
  if (isUploading)
    return (
      <span className={css.progress}>
        正在上传 {Math.round(progress * 100)}%<ProgressBar progress={progress} />
      </span>
    )
  return isProcessing(file) ? '正在处理' : null
}
