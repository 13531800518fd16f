/*
 * Draws a tile for each file in the editor's upload queue and redraws as the queue's store
 * changes. With an empty queue it renders nothing and passes false to the hold.
 */
import type { Editor } from '@tiptap/core'
import { useStore } from 'zustand'
import { FileTile } from '../../../shell/ui/things/FileTile'
import { holdConversation, useHold } from '../../../shell/useHold'
import { tileStateOf } from '../../../uploads'
import css from './UploadList.module.css'
import { uploadsOf } from './fileHandler'

/** Files that are still on their way into the document. Nothing leads the desk elsewhere before they have arrived. */
export function UploadList({ editor }: { editor: Editor }) {
  // Retry goes to the queue, but removal deletes the file's node, and the resulting transaction
  // clears the queue entry. Dropped from the queue alone, it would be queued again at the next
  // document change.
  const uploads = uploadsOf(editor)
  const { queue } = uploads
  const files = useStore(queue.files)
  useHold(files.length > 0, holdConversation)
  return (
    files.length > 0 && (
      <div role="group" aria-label="正在上传" className={css.list}>
        {files.map((file) => (
          <FileTile
            key={file.id}
            compact
            name={file.name}
            state={tileStateOf(file)}
            onRetry={() => queue.retry(file.id)}
            onRemove={() => uploads.remove(file.id)}
          />
        ))}
      </div>
    )
  )
}
