import { getDefaultStore } from 'jotai'
import {
  type ChatState,
  chatUploadFilesAtom,
  chatWithTaskMemoryAtom,
  firstText,
  historyFiles,
  openDraft,
} from '../../conversation'
import { CHAT_TYPE, FILE_STATUS, type UploadFileRecord } from '../../../shared/files'
import { asItCame } from '../../../shared/nulls'
import { chatTypeAtom, fileSizeText } from '../../uploads'

const { get, set } = getDefaultStore()

/** Files that the service has for the next question join those that wait in the composer. */
export function restoreFiles(state: Pick<ChatState, 'trees' | 'turns' | 'mergedList'>): void {
  const { files, businessType, taskMemory, isFreshTopic } = historyFiles(state.trees)
  set(chatWithTaskMemoryAtom, asItCame(taskMemory) ?? {})

  const waiting = get(chatUploadFilesAtom)
  const known = new Set([...waiting, ...askedFiles(state)].map(idOf))
  const restored = files
    .filter((file) => !known.has(idOf(file)))
    // the service's entries name a file; only uploads have the rest
    .map((file) => ({
      fileStatus: FILE_STATUS.SUCCESS,
      ...file,
      fileSize: fileSizeText(firstText(file.fileSize)),
    })) as UploadFileRecord[]
  if (restored.length > 0) {
    openDraft().files.restore(restored, businessType === CHAT_TYPE.DocBot ? 'DocBot' : 'AllFiles')
  }
  if (waiting.length === 0 && (files.length > 0 || !isFreshTopic)) {
    const type = businessType ?? null
    set(chatTypeAtom, { initType: type, type })
  }
}

const idOf = ({ linkId, fileId }: { linkId?: unknown; fileId?: unknown }): string => firstText(linkId, fileId)

/** Those of a question that never arrived are still waiting for one, as far as the service knows. */
const askedFiles = ({ turns, mergedList }: Pick<ChatState, 'turns' | 'mergedList'>) =>
  [...turns.map(({ request }) => request), ...mergedList].flatMap((record) =>
    record?.origin === 'req' ? (record.chatFileList ?? []) : [],
  )
