import { getDefaultStore } from 'jotai'
import {
  chatWithDeepThinkAtom,
  chatWithSearchAtom,
  chatWithTaskMemoryAtom,
  openMemoryChatAtom,
  type Question,
} from '../../conversation'
import { useQuoteStore } from '../../markdown'
import { chatTypeAtom, chatUploadFilesAtom, filesOfKind, uploadedNoramalPicFileAtom } from '../../uploads'

const { get } = getDefaultStore()

/** What the user has set for every question of the conversation. */
export const gatherSettings = (): Pick<Question, 'fileKind' | 'memory' | 'switches'> => ({
  fileKind: get(chatTypeAtom).type,
  memory: { remembers: get(openMemoryChatAtom), task: get(chatWithTaskMemoryAtom) ?? {} },
  switches: { thinksDeeply: Boolean(get(chatWithDeepThinkAtom)), searches: get(chatWithSearchAtom) },
})

/** A text with all that lies in the composer beside it. */
export function gatherQuestion(text: string, capability = ''): Question {
  const settings = gatherSettings()
  const files = filesOfKind(get, settings.fileKind ?? null) ?? get(chatUploadFilesAtom)
  return {
    ...settings,
    text,
    capability,
    quote: useQuoteStore.getState().quoteContent,
    files: files.map((file) => ({ ...file, fileId: file.fileId ?? undefined })),
    pictures: get(uploadedNoramalPicFileAtom),
  }
}
