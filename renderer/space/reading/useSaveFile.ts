/*
 * Gives a component the picked documents and the ways to add or remove one; they lie in the shared
 * upload atom, which readPickedFiles reads when it opens them.
 */
import { useAtomValue } from 'jotai'
import type { UploadFileRecord } from '../../../shared/files'
import { chooseFiles, readingUploads, readSpaceUploadAtom, UPLOAD_RULES } from '../../uploads'

/** The documents that were picked for reading. */
export function useSaveFile() {
  const files = useAtomValue(readSpaceUploadAtom)
  const pick = async (): Promise<void> =>
    readingUploads.pick('Reading', await chooseFiles({ accept: UPLOAD_RULES.Reading.accept, multiple: true }))
  const remove = ({ fileUid }: UploadFileRecord): void => readingUploads.remove(fileUid)
  return { files, pick, remove }
}
