/*
 * Shows the files of a task as tiles, or nothing when there are none. Reports of the same file are
 * merged by collectConversationFiles first, and a tile hands its whole entry to openTaskFile.
 */
import type { TaskArtifact } from '../../conversation'
import { FileTile } from '../../shell/ui/things/FileTile'
import css from './ProducedFiles.module.css'
import { collectConversationFiles, formatArtifactSize } from './fileEntries'
import { openTaskFile } from './openTaskFile'

/** Files that a task has written; each opens beside the conversation. */
export function ProducedFiles({ artifacts }: { artifacts: readonly TaskArtifact[] }) {
  const files = collectConversationFiles([], artifacts)
  if (files.length === 0) return null
  return (
    <ul aria-label="产物文件" className={css.files}>
      {files.map((file) => (
        <li key={file.id}>
          <FileTile name={file.name} size={formatArtifactSize(file.raw)} onOpen={() => void openTaskFile(file)} />
        </li>
      ))}
    </ul>
  )
}
