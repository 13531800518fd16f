import { useAtomValue } from 'jotai'
import type { UploadFileRecord } from '../../../shared/files'
import { changeFile, chatUploads, chooseFiles, endUpload, readSpaceUploadAtom, UPLOAD_RULES } from '../../uploads'

/** The documents that were picked for reading. */
export function useSaveFile() {
  const files = useAtomValue(readSpaceUploadAtom)
  const pick = async (): Promise<void> =>
    chatUploads('Reading').pick(await chooseFiles({ accept: UPLOAD_RULES.Reading.accept, multiple: true }))
  const remove = ({ fileUid }: UploadFileRecord): void => {
    endUpload(fileUid)
    changeFile(fileUid, () => undefined)
  }
  return { files, pick, remove }
}
