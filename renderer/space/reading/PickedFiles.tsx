/*
 * Shows the picked files as tiles that can be removed. Files and removal come from useSaveFile, so
 * the places that use it only choose the size.
 */
import { FILE_STATUS, type UploadFileRecord } from '../../../shared/files'
import { FileTile, type FileTileState } from '../../shell/ui/things/FileTile'
import css from './reading.module.css'
import { useSaveFile } from './useSaveFile'

/**
 * No state means done. Anything neither done nor failed counts as uploading, with a progress of
 * 0.42 given as 42 percent.
 */
function stateOf({ uploadStatus, progress, errorMsg }: UploadFileRecord): FileTileState | undefined {
  if (uploadStatus === FILE_STATUS.SUCCESS) return undefined
  if (uploadStatus === FILE_STATUS.FAIL) return { kind: 'failed', reason: errorMsg }
  return { kind: 'uploading', percent: progress * 100 }
}

export function PickedFiles({ compact }: { compact?: boolean }) {
  const { files, remove } = useSaveFile()
  return (
    <div className={css.picked}>
      {files.map((file) => (
        <FileTile
          key={file.fileUid}
          name={file.fileName}
          size={file.fileSize}
          state={stateOf(file)}
          compact={compact}
          onRemove={() => remove(file)}
        />
      ))}
    </div>
  )
}
