/** The files of questions, which records, events and uploads name in different ways. */
export { type AttachmentEntry, collectAttachmentList } from './attachmentList'
export {
  buildNewLineAttachmentProps,
  collectRecoverAttachments,
  historyAttachmentUrls,
  type NewLineAttachmentProps,
  storedAttachmentProps,
  toAttachmentRecords,
} from './attachmentProps'
export { normalizeTurnAttachments, type TurnAttachment } from './turnAttachments'
