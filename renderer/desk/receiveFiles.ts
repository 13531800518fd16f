/** Files that other windows send: the quick tools, captures, the upload window. */
import { arrayBufferToFile } from '../uploads'
import type { WorkbenchDesk } from './WorkbenchDesk'

interface SentFile {
  type?: unknown
  buffer?: unknown
  fileName?: unknown
  fileType?: unknown
}

const isBytes = (value: unknown): value is BlobPart => value instanceof ArrayBuffer || ArrayBuffer.isView(value)

export function receiveFiles(desk: WorkbenchDesk, sent: unknown): void {
  // Anything but an array counts as an empty list, and entries that are not objects are dropped,
  // so the destructuring below never meets null.
  const list: SentFile[] = Array.isArray(sent) ? sent.filter((one) => one instanceof Object) : []
  // The first entry's kind decides for the whole batch, even if that entry is then dropped for
  // lack of a name or bytes.
  const type = list[0]?.type
  const files = list.flatMap(({ buffer, fileName, fileType }) => {
    if (isBytes(buffer) && typeof fileName === 'string' && fileName) {
      return arrayBufferToFile(buffer, fileName, typeof fileType === 'string' ? fileType : '')
    }
    console.warn('A file came without its name or its content')
    return []
  })
  if (files.length === 0) return console.error('What was sent holds no files')
  // Comes before the look at the kind: files that a task accepts go nowhere else, whatever kind
  // they bear.
  if (desk.giveToTask(files)) return
  if (type === 'MultiDocument' || type === 'OCR') desk.whenIdle(() => desk.takeFiles(files, type))
  else if (type === 'Pic') desk.whenIdle(() => desk.takePictures(files))
  else if (type === 'AudioVideo' || type === 'PersonalSpace') desk.whenIdle(() => desk.keepFiles(files))
  else console.error(`Nobody takes files of the kind "${String(type)}"`)
}
