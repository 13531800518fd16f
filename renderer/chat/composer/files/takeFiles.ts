/** Files that are pasted into the composer or dropped on it. */
import { getDefaultStore } from 'jotai'
import type { ClipboardEvent, DragEvent } from 'react'
import { buttonsInfo } from '../../../conversation'
import { eventBus } from '../../../shell/eventBus'
import { chatUploads, dragFileAtom, dragFileDoneAtom } from '../../../uploads'

export function handleComposerPaste(event: ClipboardEvent, disabled: boolean): void {
  const { files: list, types } = event.clipboardData
  const files = [...list]
  if (files.length === 0 || isOfCells(files, types)) return
  event.preventDefault()
  if (!disabled) takeFiles(files)
}

export function handleComposerDrop(event: DragEvent, disabled: boolean): void {
  const files = [...event.dataTransfer.files]
  if (files.length === 0) {
    // the personal space adds its own file
    if (!disabled && 'fileName' in getDefaultStore().get(dragFileAtom)) {
      event.preventDefault()
      getDefaultStore().set(dragFileDoneAtom, true)
    }
    return
  }
  event.preventDefault()
  event.stopPropagation()
  if (!disabled) takeFiles(files)
}

/** Spreadsheets copy their cells as text, with a picture of them beside it. */
const isOfCells = (files: File[], types: readonly string[]): boolean =>
  files.length === 1 && isPicture(files[0]!) && types.includes('text/plain') && types.includes('text/html')

const isPicture = ({ type }: File): boolean => type.startsWith('image/')

function takeFiles(files: File[]): void {
  const { buttonsName } = getDefaultStore().get(buttonsInfo)
  const picture = buttonsName === 'answer_question' && files.find(isPicture)
  if (picture) eventBus.emit('drag-upload-image-for-math', picture)
  else if (buttonsName === 'help_read') chatUploads('Reading').pick(files)
  else chatUploads('AllFiles').receive(files)
}
