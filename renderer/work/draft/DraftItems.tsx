/*
 * Draws the skills and files attached to the next task, each with its own way to be removed.
 * Skills come from the draft's state and files from its upload queue, two stores followed
 * separately. Removal goes straight to the draft, while a retry is left to the caller, because an
 * upload needs a conversation that this component doesn't know.
 */
import { useStore } from 'zustand'
import { AttachmentChip, resolveArtifactLinks, SelectionIcon } from '../../answers'
import { openPreviewQuietly } from '../../preview'
import { popups } from '../../shell/popups'
import { canRetry, type QueuedFile, tileStateOf } from '../../uploads'
import { IconButton } from '../../shell/ui/marks/IconButton'
import css from './DraftItems.module.css'
import type { TaskDraft } from './TaskDraft'
import { extensionOfDraft, mimeTypeOf, type TaskFile } from './taskFiles'

type DraftFile = QueuedFile<TaskFile>

/** Skills, connectors and files for the next task. */
export function DraftItems({ draft, onRetry }: { draft: TaskDraft; onRetry: (fileId: string) => void }) {
  const { skills } = useStore(draft.state)
  const files = useStore(draft.uploads.files)
  return (
    <div className={css.items}>
      {skills.map(({ name, displayname = name, type, icon }) => (
        <span key={name} className={css.skill}>
          <SelectionIcon icon={icon} type={type} />
          {displayname}
          <IconButton icon="close" label={`移除 ${displayname}`} onClick={() => draft.removeSkill(name)} />
        </span>
      ))}
      {files.map((file) => (
        <File
          key={file.id}
          file={file}
          onRemove={() => draft.uploads.remove(file.id)}
          onRetry={canRetry(file) ? () => onRetry(file.id) : undefined}
        />
      ))}
    </div>
  )
}

async function open(file: DraftFile): Promise<void> {
  // A file that hasn't arrived has nothing stored; the empty default leaves both parts undefined
  // instead of throwing.
  const { name, stored: { address, storageKey } = {} } = file
  try {
    const links = await resolveArtifactLinks({ url: address, storageKey }, name)
    // Without either link nothing opens and nothing is reported. The await keeps a rejected
    // preview inside the try, so it ends in the same message as a failed lookup.
    if (links.previewUrl || links.downloadUrl) await openPreviewQuietly({ name, ext: extensionOfDraft(file), ...links })
  } catch {
    void popups.message.error('获取文件链接失败')
  }
}

/**
 * Hides the browser's own File class within this module.
 */
function File({ file, onRemove, onRetry }: { file: DraftFile; onRemove: () => void; onRetry?: () => void }) {
  return (
    <AttachmentChip
      name={file.name}
      file={file.file}
      imageUrl={file.stored?.address}
      mimeType={mimeTypeOf(file)}
      state={tileStateOf(file)}
      onOpen={() => void open(file)}
      onRemove={onRemove}
      onRetry={onRetry}
    />
  )
}
