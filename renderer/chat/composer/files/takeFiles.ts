/** Files that are pasted into the composer or dropped on it. */
import { getDefaultStore } from 'jotai'
import { buttonsInfo, openDraft } from '../../../conversation'
import { eventBus } from '../../../shell/eventBus'
import { readingUploads } from '../../../uploads'

/**
 * Goes by the MIME type the browser reports, not by the extension; a file with an empty type isn't
 * a picture.
 */
const isPicture = ({ type }: File): boolean => type.startsWith('image/')

export function takeFiles(files: File[]): void {
  const { buttonsName } = getDefaultStore().get(buttonsInfo)
  // Only the first picture goes to be cut. If there is none among the files, a problem's files
  // take the general way in the last branch.
  const picture = buttonsName === 'answer_question' && files.find(isPicture)
  if (picture) eventBus.emit('drag-upload-image-for-math', picture)
  else if (buttonsName === 'help_read') readingUploads.pick('Reading', files)
  else openDraft().files.receive('AllFiles', files, { isWriting: buttonsName === 'zq_melvar' })
}
