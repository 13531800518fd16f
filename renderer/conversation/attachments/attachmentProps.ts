/*
 * Brings the various ways in which files are named in records into one set of fields. Artifacts
 * and stored answers both end in withAddresses, which derives the address list, the joined text
 * and the type from the same file records, so these agree. Files of a resumed answer take a path
 * of their own and come out as plain name and address pairs.
 */
import type { ChatFileEntry } from '../records'
import { asList, type Fields, firstText, listOfFields, parseFields } from '../values'
import type { AttachmentEntry } from './attachmentList'
import { addressNames, fileNameOf, firstOf, splitAddresses } from './addresses'

/** The fields by which a question names its files. */
export interface NewLineAttachmentProps {
  artifacts?: ChatFileEntry[]
  attachmentUrls?: string[]
  /** The same addresses, joined by ",". */
  url?: string
  /**
   * Set only together with the addresses; artifacts without a usable address leave it out.
   */
  type?: 1
  chatFileList?: ChatFileEntry[]
}

/**
 * One address fills all the address fields, and only the download address may differ.
 */
const attachmentRecord = (fileName: string, address: string, downloadUrl = address): ChatFileEntry => ({
  fileName,
  fileUrl: address,
  url: address,
  attachmentUrl: address,
  downloadUrl,
})

export function buildNewLineAttachmentProps(record: {
  artifacts?: unknown
  fileList?: unknown
}): NewLineAttachmentProps {
  const artifacts = [...listOfFields(record.artifacts), ...listOfFields(record.fileList)]
  if (artifacts.length === 0) return {}
  const chatFileList = artifacts.flatMap((entry, position): ChatFileEntry[] => {
    const address = firstOf(entry, addressNames)
    if (!address) return []
    // The sandbox path is asked for a name before the address. The number counts all artifacts,
    // also skipped ones: if the first has no address, a nameless second is "attachment-2".
    const name =
      firstOf(entry, ['fileName', 'filename', 'name']) ||
      fileNameOf(firstOf(entry, ['sandboxPath', 'sandbox_path']) || address) ||
      `attachment-${position + 1}`
    return [attachmentRecord(name, address, firstOf(entry, ['downloadUrl', 'download_url']) || address)]
  })
  // The artifacts are still handed on when none of them can be reached by an address.
  if (chatFileList.length === 0) return { artifacts }
  return { artifacts, ...withAddresses(chatFileList) }
}

function withAddresses(chatFileList: ChatFileEntry[]): NewLineAttachmentProps {
  const attachmentUrls = chatFileList.map((file) => firstText(file.fileUrl))
  return { attachmentUrls, url: attachmentUrls.join(','), type: 1, chatFileList }
}

/** The addresses of the files that a stored answer's question came with. */
export function historyAttachmentUrls(item: Fields): string[] {
  const read = (fields: Fields = {}): string[] => {
    const urls = asList(fields.attachmentUrls ?? fields.attachment_urls)
    return urls.map((url) => firstText(url).trim()).filter((url) => url !== '')
  }
  const own = read(item)
  // The raw data is consulted only if the item itself yields no address; blank ones don't count.
  return own.length > 0 ? own : read(parseFields(item.rawData))
}

/**
 * Stored addresses carry no names, so the name is read from the address, or else from the
 * position, as in "image-1".
 */
export const toAttachmentRecords = (addresses: string[]): ChatFileEntry[] =>
  addresses.map((address, position) => attachmentRecord(fileNameOf(address) || `image-${position + 1}`, address))

export function storedAttachmentProps(item: Fields): NewLineAttachmentProps {
  const addresses = historyAttachmentUrls(item)
  return addresses.length > 0 ? withAddresses(toAttachmentRecords(addresses)) : {}
}

/** The question's files as the service names them when it returns to a running answer. */
export function collectRecoverAttachments(data: Fields): AttachmentEntry[] {
  // The order is the preference. The ways are alternatives and aren't merged, so a file named in
  // two of them doesn't come twice.
  const ways: { address: unknown; name?: unknown }[][] = [
    listOfFields(data.fileList).map(({ fileUrl, fileName }) => ({ address: fileUrl, name: fileName })),
    listOfFields(data.attachments).map(({ url, filename }) => ({ address: url, name: filename })),
    asList(data.attachmentUrls).map((address) => ({ address })),
    splitAddresses(data.fileUrl).map((address) => ({ address })),
  ]
  const found = ways.map((files) =>
    files
      .map(({ address, name }) => ({ fileName: firstText(name), fileUrl: firstText(address).trim() }))
      .filter(({ fileUrl }) => fileUrl !== ''),
  )
  // A way whose addresses are all blank is already empty here and lets the next one have its turn.
  return found.find((files) => files.length > 0) ?? []
}
