export {
  type FileFacts,
  FileQueue,
  type ListedFile,
  personalUploadFilesAtom,
  readingUploads,
  readSpaceUploadAtom,
  recordOf,
  spaceUploads,
  statusOf,
} from './FileQueue'
export { chooseFiles } from './chooseFiles'
export { holdsUsableFile, isUsableFile } from './droppedFiles'
export { arrayBufferToFile, getImageWh } from './files'
export { resolutionRefusalOf, storePicture } from './pictures'
export { acceptOf, type FileRules, judge } from './fileRules'
export { dropOldFiles } from './keptFiles'
export { rulesOf } from './judgeFiles'
export { intoObjectStore } from './objectStore'
export { removeFromSpace } from './removeFromSpace'
export { chatTypeAtom } from './state'
export { fileSizeText } from './fileSizeText'
export { CHAT_TYPE_URL_MAP, DOC_CAN_ACTION } from './uploadTables'
export { uploadTexts } from './texts'
export { findUploadConversation } from './uploadConversation'
export { isMediaFile, type SpaceKind, spaceKindOf, UPLOAD_RULES, type UploadType } from './uploadTypes'
export { batchBindFile, cancelFile, deleteHistoryFile, deleteUploadFile, readBatchBindFile } from './uploadsApi'
export { type ProgressOptions, sendWithProgress } from './sendWithProgress'
export { dropFromUploadWindow, listInUploadWindow, showInUploadWindow } from './uploadWindow'
export { idsOf, progressOf } from './processing'
export { canRetry, type QueuedFile, tileStateOf, type Unarrived, type UploadNews, UploadQueue } from './UploadQueue'
