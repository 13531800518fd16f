/*
 * Lists the files of the open draft as chips, followed by its pictures. The list subscribes to the
 * draft's own file store, and a change of draft moves the subscription to the new store. Each chip
 * derives its name, address and upload state from its file, and sends removal and retry back to
 * the draft, whose store then redraws the list.
 */
import { useAtomValue } from 'jotai'
import { memo } from 'react'
import { useStore } from 'zustand'
import { artifactExtension, AttachmentChip } from '../../../answers'
import { openDraft, openDraftAtom } from '../../../conversation'
import { openPreviewQuietly } from '../../../preview'
import type { FileTileState } from '../../../shell/ui/things/FileTile'
import { canRetry, type ListedFile, recordOf, tileStateOf, uploadTexts } from '../../../uploads'
import { useSteps } from '../../../shell/useSteps'
import type { ControlProps } from '../places'
import css from './files.module.css'
import { PictureStrip } from './PictureStrip'

/** A hundred files may come at the same moment: so many are drawn at once. */
const STEP = 12

/** Files and pictures of the next question. */
export function ComposerFileList({ chat, disabled, input }: ControlProps) {
  const all = useStore(useAtomValue(openDraftAtom).files.files)
  // The slice grows with useSteps, so a large batch doesn't have to be drawn in one go; the full
  // length is passed so that it knows how far to go.
  const files = all.slice(0, useSteps(all.length, STEP))
  const isAsked = Boolean(chat.conversationStarted)
  return (
    <div role="group" aria-label="附件" className={css.attachments} data-composer-attachments>
      {files.map((file) => (
        <File key={file.id} file={file} disabled={disabled} isAsked={isAsked} />
      ))}
      <PictureStrip disabled={disabled} input={input} />
    </div>
  )
}

function stateOf(file: ListedFile): FileTileState | undefined {
  const state = tileStateOf(file)
  // A failure without a reason of its own gets the general text, so the chip has something to say.
  // Other states, and undefined, pass unchanged.
  return state?.kind === 'failed' ? { ...state, reason: state.reason || uploadTexts.fileFail } : state
}

interface FileProps extends Pick<ControlProps, 'disabled'> {
  file: ListedFile
  isAsked: boolean
}

/** While one of a hundred files uploads, the others aren't drawn. */
const File = memo(function File({ file, disabled, isAsked }: FileProps) {
  const { fileName, fileUrl, fileSize } = recordOf(file)
  // Preview and download use the same address; the chip gets no onOpen until there is one.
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
      onRemove={() => openDraft().files.discard(file.id, isAsked)}
      onRetry={canRetry(file) ? () => openDraft().files.retry(file.id) : undefined}
    />
  )
})
