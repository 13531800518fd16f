export { attachedFilesAtom, changeFile, keyOf, takeAttachments } from './attachedFiles'
export { attachStored } from './attachStored'
export { chatUploads } from './ChatUploads'
export { chooseFiles } from './chooseFiles'
export { holdsUsableFile, isUsableFile } from './droppedFiles'
export { arrayBufferToFile } from './files'
export {
  addPictures,
  countPictures,
  dropPictureOnWay,
  pickPictures,
  pictureLimit,
  picturesOnWayAtom,
  removeNormalPicture,
  storePicture,
  uploadPictures,
} from './pictures'
export { clearUploads, removeAttachment } from './removeAttachment'
export { acceptOf, type FileRules } from './fileRules'
export { intoObjectStore } from './objectStore'
export { removeFromSpace } from './removeFromSpace'
export { endUpload, uploadsOf } from './runningUploads'
export {
  botChoosedFileInfo,
  chatTypeAtom,
  chatUploadFilesAtom,
  chatUploadFilesOwnerAtom,
  docBotFileAtom,
  existChatImageAtom,
  type NormalPictureSet,
  personalUploadFilesAtom,
  readSpaceUploadAtom,
  uploadedNoramalPicFileAtom,
} from './state'
export { fileSizeText } from './fileSizeText'
export { CHAT_TYPE_URL_MAP, DOC_CAN_ACTION } from './uploadTables'
export { uploadTexts } from './texts'
export { findUploadConversation } from './uploadConversation'
export { isMediaFile, type SpaceKind, spaceKindOf, UPLOAD_RULES, type UploadType } from './uploadTypes'
export { batchBindFile, deleteHistoryFile, readBatchBindFile } from './uploadsApi'
export { sendWithProgress } from './sendWithProgress'
export { showInUploadWindow } from './uploadWindow'
export { progressOf, useProcessing } from './useProcessing'
export { type QueuedFile, tileStateOf, UploadQueue } from './UploadQueue'
