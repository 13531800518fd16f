import { getDefaultStore } from 'jotai'
import { hasNoUrl, openDraft } from '../../conversation'
import { FILE_STATUS } from '../../../shared/files'
import type { Id } from '../../../shared/service/endpoint'
import { configuration } from '../../shell/configuration'
import { handleNavigate } from '../../shell/navigation'
import { popups } from '../../shell/popups'
import { tellFailure } from '../../shell/tellFailure'
import { typedSince } from '../../shell/utilities/unsentText'
import { readingUploads, readSpaceUploadAtom, uploadTexts } from '../../uploads'
import { createReaderSession } from './readingApi'
import { readingTexts } from './texts'

const { get } = getDefaultStore()

/** In a tab of its own. */
export const openReading = (chatId: Id): Promise<void> =>
  handleNavigate(`${configuration.serviceOrigin}/deskPdf-reader/${encodeURIComponent(chatId)}`)

/** Opens the picked documents together. False: not yet, and the user has been told why. */
export async function readPickedFiles(question: string): Promise<boolean> {
  const files = get(readSpaceUploadAtom)
  const refusal =
    (files.length === 0 && readingTexts.helpReadPlaceholder) ||
    (files.some(({ uploadStatus }) => uploadStatus === FILE_STATUS.FAIL) && uploadTexts.chatFileFail) ||
    (files.some(({ uploadStatus }) => uploadStatus !== FILE_STATUS.SUCCESS) && uploadTexts.chatFileUploading)
  if (refusal) {
    void popups.message.warning(refusal)
    return false
  }
  try {
    const fileList = files.flatMap(({ fileId }) => fileId ?? [])
    const chatId = await createReaderSession({ createParams: {}, fileList, question })
    readingUploads.clear()
    void openReading(chatId)
    return true
  } catch (error) {
    tellFailure(error, readingTexts.openFailed)
    return false
  }
}

/** What becomes of a question of the reading capability. True: the chat asks it, since it names an address. */
export async function openReaderWithFiles(): Promise<boolean> {
  const draft = openDraft()
  const question = draft.now.text
  if (!hasNoUrl(question)) return true
  if (await readPickedFiles(question)) draft.setText(typedSince(draft.now.text, question))
  return false
}
