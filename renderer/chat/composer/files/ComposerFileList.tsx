import { useAtomValue } from 'jotai'
import { memo, startTransition, useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { artifactExtension, AttachmentChip } from '../../../answers'
import { openDraft, openDraftAtom } from '../../../conversation'
import { openPreviewQuietly } from '../../../preview'
import type { FileTileState } from '../../../shell/ui/things/FileTile'
import { canRetry, type ListedFile, recordOf, tileStateOf, uploadTexts } from '../../../uploads'
import type { ControlProps } from '../places'
import css from './files.module.css'
import { PictureStrip } from './PictureStrip'

/** So many new ones are drawn at once. */
const STEP = 12

/** A list of which a hundred may come at the same moment: they are drawn some at a time, between which the page answers. */
function useInSteps<Entry>(list: readonly Entry[]): readonly Entry[] {
  const [count, setCount] = useState(STEP)
  const least = Math.max(list.length, STEP)
  if (count > least) setCount(least)
  useEffect(() => {
    if (count >= list.length) return
    const next = setTimeout(() => startTransition(() => setCount((drawn) => drawn + STEP)), 0)
    return () => clearTimeout(next)
  }, [count, list.length])
  return list.slice(0, count)
}

/** Files and pictures of the next question. */
export function ComposerFileList({ chat, disabled, input }: ControlProps) {
  const files = useInSteps(useStore(useAtomValue(openDraftAtom).files.files))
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
  return state?.kind === 'failed' ? { ...state, reason: state.reason || uploadTexts.fileFail } : state
}

interface FileProps extends Pick<ControlProps, 'disabled'> {
  file: ListedFile
  isAsked: boolean
}

/** While one of a hundred files uploads, the others aren't drawn. */
const File = memo(function File({ file, disabled, isAsked }: FileProps) {
  const { fileName, fileUrl, fileSize } = recordOf(file)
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
