import { FILE_STATUS, type UploadFileRecord } from '../../shared/files'

/** The service counts films and links apart from other files, so equal numbers needn't mean the same. */
export function isSameFile(one: UploadFileRecord, other: UploadFileRecord): boolean {
  const isEqual = (key: unknown, otherKey: unknown): boolean => Boolean(key) && String(key) === String(otherKey)
  return (
    isEqual(one.fileUid, other.fileUid) ||
    isEqual(one.fileUid, other.fileBusinessKey) ||
    (one.linkId || other.linkId ? isEqual(one.linkId, other.linkId) : isEqual(one.fileId, other.fileId))
  )
}

/** All uploads of this run, whichever page sends them. */
export class UploadRecords {
  private records: UploadFileRecord[] = []
  /** The page that sends a file, by the file's key. */
  private readonly senders = new Map<string, number>()

  constructor(private readonly onChanged: () => void) {}

  /** The newest first. */
  get newestFirst(): UploadFileRecord[] {
    return this.records.toReversed()
  }

  take(record: UploadFileRecord, sender: number): void {
    if (record.uploadStatus === FILE_STATUS.CANCELLED) return this.remove([record])
    this.senders.set(record.fileUid, sender)
    const index = this.records.findIndex(({ fileUid }) => fileUid === record.fileUid)
    this.change(index < 0 ? [...this.records, record] : this.records.with(index, record))
  }

  /** For who only looks after a file: one that was deleted meanwhile stays away. */
  renew(record: UploadFileRecord): void {
    if (record.uploadStatus === FILE_STATUS.CANCELLED) return this.remove([record])
    const index = this.records.findIndex(({ fileUid }) => fileUid === record.fileUid)
    if (index >= 0) this.change(this.records.with(index, record))
  }

  remove(gone: readonly UploadFileRecord[]): void {
    this.change(this.records.filter((record) => !gone.some((file) => isSameFile(record, file))))
  }

  /** Others take the place of those that are done. @param files the newest first */
  replaceFinished(files: readonly UploadFileRecord[]): void {
    const running = this.records.filter(({ uploadStatus }) => uploadStatus <= FILE_STATUS.UPLOAD)
    const others = files.filter((file) => file.fileUid && !running.some((record) => isSameFile(record, file)))
    this.change([...others.toReversed(), ...running])
  }

  /** With a page ends what it was still sending. */
  endOf(sender: number): void {
    const isOnWay = ({ uploadStatus, fileId, linkId }: UploadFileRecord): boolean =>
      uploadStatus <= FILE_STATUS.UPLOAD && !fileId && !linkId
    this.remove(this.records.filter((record) => this.senders.get(record.fileUid) === sender && isOnWay(record)))
  }

  clear(): void {
    this.change([])
  }

  private change(records: UploadFileRecord[]): void {
    const isSame = records.length === 0 && this.records.length === 0
    this.records = records
    if (!isSame) this.onChanged()
  }
}
