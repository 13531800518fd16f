/** The files of questions, which records, events and uploads name in different ways. */
export { type AttachmentEntry, collectAttachmentList } from './attachmentList'
export {
  buildNewLineAttachmentProps,
  collectRecoverAttachments,
  type NewLineAttachmentProps,
  storedAttachmentProps,
} from './attachmentProps'
export { normalizeTurnAttachments } from './turnAttachments'
