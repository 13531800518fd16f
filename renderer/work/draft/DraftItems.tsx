import { useStore } from 'zustand'
import { AttachmentChip, resolveArtifactLinks, SelectionIcon } from '../../answers'
import { openPreviewQuietly } from '../../preview'
import { popups } from '../../shell/popups'
import { IconButton } from '../../shell/ui/marks/IconButton'
import css from './DraftItems.module.css'
import type { TaskDraft } from './TaskDraft'
import { type DraftFile, extensionOfDraft, mimeTypeOf } from './taskFiles'

/** Skills, connectors and files for the next task. */
export function DraftItems({ draft }: { draft: TaskDraft }) {
  const { skills, files } = useStore(draft.state)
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
        <File key={file.id} file={file} onRemove={() => draft.removeFile(file.id)} />
      ))}
    </div>
  )
}

async function open(file: DraftFile): Promise<void> {
  const { name, address, storageKey } = file
  try {
    const links = await resolveArtifactLinks({ url: address, storageKey }, name)
    if (links.previewUrl || links.downloadUrl) await openPreviewQuietly({ name, ext: extensionOfDraft(file), ...links })
  } catch {
    void popups.message.error('获取文件链接失败')
  }
}

function File({ file, onRemove }: { file: DraftFile; onRemove: () => void }) {
  const { name, address, status, detail } = file
  return (
    <AttachmentChip
      name={name}
      file={file.file}
      imageUrl={address}
      mimeType={mimeTypeOf(file)}
      status={status}
      detail={detail}
      onOpen={() => void open(file)}
      onRemove={onRemove}
    />
  )
}
