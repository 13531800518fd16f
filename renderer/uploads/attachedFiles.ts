/** The files of the next question, in whichever list they lie. */
import { atom, getDefaultStore } from 'jotai'
import type { UploadFileRecord } from '../../shared/files'
import {
  chatUploadFilesAtom,
  codeFileAtom,
  contractUploadFilesAtom,
  contractUploadImgsAtom,
  docBotFileAtom,
  personalUploadFilesAtom,
  readSpaceUploadAtom,
  researchFileAtom,
} from './state'

const { get, set } = getDefaultStore()

const lists = [
  chatUploadFilesAtom,
  contractUploadFilesAtom,
  contractUploadImgsAtom,
  researchFileAtom,
  codeFileAtom,
  docBotFileAtom,
]

/** A file's key in lists: the page's own, else the service's. */
export const keyOf = ({ fileUid, linkId, fileId, fileUrl }: Partial<UploadFileRecord>): string =>
  String(fileUid || linkId || fileId || fileUrl)

/** Each file once: a stored one may lie in two lists. */
export const attachedFilesAtom = atom((get) => {
  const files = lists.flatMap((list) => get(list))
  return files.length < 2 ? files : [...new Map(files.map((file) => [keyOf(file), file])).values()]
})

/** In whichever conversation it waits, also those that go with no question. */
export function changeFile(key: string, change: (file: UploadFileRecord) => UploadFileRecord | undefined): void {
  const changed = (files: UploadFileRecord[]): UploadFileRecord[] =>
    files.some((file) => keyOf(file) === key)
      ? files.flatMap((file) => (keyOf(file) === key ? (change(file) ?? []) : file))
      : files
  for (const list of lists) list.everywhere(changed)
  for (const list of [personalUploadFilesAtom, readSpaceUploadAtom]) set(list, changed)
}

/** Files go with a question. `giveBack` is for one that never arrived. */
export function takeAttachments(): { files: UploadFileRecord[]; giveBack: () => void } {
  const files = get(attachedFilesAtom)
  for (const list of lists) set(list, (others) => (others.length > 0 ? [] : others))
  return { files, giveBack: () => set(chatUploadFilesAtom, (others) => [...files, ...others]) }
}
