/*
 * Turns the stored fields of a question into the uniform attachments that its chips show.
 * Artifacts are taken alone if there are any; otherwise the question's files are merged with its
 * pictures and with addresses that stand only in text fields. Each entry that results then gets
 * its name, addresses, type and size from whichever field holds them.
 */
import type { ChatQuestionRecord } from '../records'
import { type Fields, firstText, listOfFields } from '../values'
import { fileNameOf, firstOf, splitAddresses } from './addresses'

/** A file of a question as its chip shows it. */
export interface TurnAttachment {
  filename: string
  /**
   * Empty when the entry has no address; the entry stays in the list all the same.
   */
  previewUrl: string
  downloadUrl: string
  contentType: string
  /** A display text such as "2 MB". */
  fileSize?: string
  bytes?: unknown
  chatId?: string | number | null
  /**
   * Whatever else the entry held is passed on unchanged.
   */
  [field: string]: unknown
}

const nameNames = ['filename', 'fileName', 'name']
const typeNames = ['contentType', 'content_type', 'mimeType']
const previewNames = [
  'previewUrl',
  'preview_url',
  'fileUrl',
  'file_url',
  'url',
  'attachmentUrl',
  'attachment_url',
  'downloadUrl',
  'download_url',
]

/**
 * Compares exactly, so the address must be trimmed and split before it comes here.
 */
const holds = (entry: Fields, address: string): boolean =>
  ['fileUrl', 'url', 'attachmentUrl', 'previewUrl'].some((name) => entry[name] === address)

export function normalizeTurnAttachments(request: ChatQuestionRecord): TurnAttachment[] {
  const artifacts = listOfFields(request.artifacts)
  const entries = artifacts.length > 0 ? artifacts : withPictures(request)
  return entries.map((entry, position) => toAttachment(entry, position, request.chatId))
}

/** The question's files with its pictures, which may be named in several of its fields. */
function withPictures(request: ChatQuestionRecord): Fields[] {
  const entries = listOfFields(request.chatFileList)
  for (const picture of listOfFields(request.imageFileList)) {
    const address = firstText(picture.fileUrl, picture.url).trim()
    // Without an address a picture can't be matched with the other entries, so it is left out.
    if (!address) continue
    const same = entries.findIndex((entry) => holds(entry, address))
    // When nothing matched, the index is -1 and this is undefined, so the picture is added as an
    // entry of its own.
    const known = entries[same]
    if (known) {
      const filename = firstOf(known, nameNames) || firstOf(picture, nameNames)
      const contentType = firstOf(known, typeNames) || firstOf(picture, typeNames)
      // The known entry's fields win over the picture's. Name and type are set last, because the
      // two may hold them under different field names.
      entries[same] = { ...picture, ...known, filename, contentType }
    } else entries.push(picture)
  }
  const listed = splitAddresses(request.attachmentUrls)
  // The plain url counts as a list of pictures only for type 1, and only when attachmentUrls gives
  // none. With a.png known and "a.png,b.png" in url, just b.png is added.
  const addresses = listed.length > 0 || request.type !== 1 ? listed : splitAddresses(request.url)
  const missing = addresses.filter((address) => !entries.some((entry) => holds(entry, address)))
  return [...entries, ...missing.map((previewUrl) => ({ previewUrl }))]
}

function toAttachment(entry: Fields, position: number, chatId: TurnAttachment['chatId']): TurnAttachment {
  // Taken out so that a numeric size doesn't slip through with the other fields: 12 goes into
  // bytes, while "2 MB" is put back as fileSize.
  const { fileSize, ...fields } = entry
  const previewUrl = firstOf(entry, previewNames)
  // Serves only to find a name: a storage key x/y.md gives y.md, but no address to open.
  const path = previewUrl || firstOf(entry, ['sandboxPath', 'sandbox_path', 'storageKey', 'storage_key'])
  // The entry's own fields come first, so that the derived values replace them. A file without
  // name or path is called by its place, the first one attachment-1.
  return {
    ...fields,
    previewUrl,
    filename: firstOf(entry, nameNames) || fileNameOf(path) || `attachment-${position + 1}`,
    downloadUrl: firstOf(entry, ['downloadUrl', 'download_url']) || previewUrl,
    contentType: firstOf(entry, typeNames),
    ...(typeof fileSize === 'string' && { fileSize }),
    bytes: entry.bytes ?? entry.size ?? fileSize,
    chatId: (entry.chatId as TurnAttachment['chatId']) ?? chatId,
  }
}
