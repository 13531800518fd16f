import { asFields, asList, type Fields, firstText } from '../values'
import { fileNameOf, splitAddresses } from './addresses'

/** A file as it travels with a question. */
export interface AttachmentEntry {
  fileName: string
  fileUrl: string
}

/** Every address of the records once, in order; `extra` may hold files in its `fileList` and be one itself. */
export function collectAttachmentList(records: readonly object[] = [], extra?: object): AttachmentEntry[] {
  const found = new Map<string, AttachmentEntry>()
  for (const record of [...records, ...asList(asFields(extra)?.fileList), extra]) {
    const fields = asFields(record) ?? {}
    for (const fileUrl of splitAddresses(firstText(fields.fileUrl, fields.url))) {
      if (!found.has(fileUrl)) found.set(fileUrl, { fileName: givenName(fields) || nameInAddress(fileUrl), fileUrl })
    }
  }
  return [...found.values()]
}

const givenName = ({ fileName, name, file }: Fields): string => firstText(fileName, name, asFields(file)?.name)

const nameInAddress = (address: string): string => (URL.canParse(address) ? fileNameOf(address) : '')
