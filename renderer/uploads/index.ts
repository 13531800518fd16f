export { attachedFilesAtom, changeFile, keyOf, takeAttachments } from './attachedFiles'
export { attachStored } from './attachStored'
export { carryFiles } from './carryFiles'
export { chatUploads, retryOf } from './ChatUploads'
export { chooseFiles } from './chooseFiles'
export { holdsUsableFile, isUsableFile } from './droppedFiles'
export { arrayBufferToFile, getImageWh } from './files'
export { resolutionRefusalOf, storePicture } from './pictures'
export { clearUploads, removeAttachment } from './removeAttachment'
export { acceptOf, type FileRules, judge } from './fileRules'
export { rulesOf } from './judgeFiles'
export { intoObjectStore } from './objectStore'
export { removeFromSpace } from './removeFromSpace'
export { endUpload } from './runningUploads'
export {
  chatTypeAtom,
  chatUploadFilesAtom,
  docBotFileAtom,
  personalUploadFilesAtom,
  readSpaceUploadAtom,
} from './state'
export { fileSizeText } from './fileSizeText'
export { CHAT_TYPE_URL_MAP, DOC_CAN_ACTION } from './uploadTables'
export { uploadTexts } from './texts'
export { findUploadConversation } from './uploadConversation'
export { isMediaFile, type SpaceKind, spaceKindOf, UPLOAD_RULES, type UploadType } from './uploadTypes'
export { batchBindFile, deleteHistoryFile, readBatchBindFile } from './uploadsApi'
export { sendWithProgress } from './sendWithProgress'
export { listInUploadWindow, showInUploadWindow } from './uploadWindow'
export { progressOf, useProcessing } from './useProcessing'
export { type QueuedFile, tileStateOf, type UploadNews, UploadQueue } from './UploadQueue'
