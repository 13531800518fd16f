export {
  botChoosedFileInfo,
  chatTypeAtom,
  chatUploadFilesAtom,
  chatUploadFilesAtomOne,
  chatUploadFilesOwnerAtom,
  codeFileAtom,
  docBotFileAtom,
  existChatImageAtom,
  fileId,
  filesOfKind,
  personalUploadFilesAtom,
  uploadedNoramalPicFileAtom,
} from './state'
export { CHAT_TYPE_URL_MAP } from './uploadTables'
export { uploadTexts } from './texts'
