/*
 * Holds the wording of the upload screens in Chinese and English and exports the set for the
 * persisted locale. Both sets have the same keys, so code that reads uploadTexts needn't know
 * which language it got.
 */
import { persistedLocale } from '../shell/texts/locale'

/**
 * The limits named here are plain words, not derived from UPLOAD_RULES or judgeFiles.ts. If a
 * count or size changes there, both languages need the same edit by hand.
 */
const zh = {
  uploadFile: '文档',
  uploadFileDes: '支持pdf/doc/txt/md/ppt等，最多100个，每个100MB',
  uploadFileDesApp: '支持pdf/doc/txt/md等，最多3个，每个10MB',
  uploadFileDesMelvar: '支持pdf/doc/txt，最多100个，每个10MB',
  uploadPicsDes: '识别图像内容，支持jpg/png/jpeg等，最多4张',
  uploadAVFilesDes: '支持mp3/wav/mp4/avi等音视频，单个最大1GB',
  uploadOcrDes: '识别文本内容，支持jpg/png/bmp等，最多100张',
  uploadContractFile: '合同文件',
  uploadContractFileDes: '支持doc/docx/pdf格式的合同',
  uploadContractImg: '合同图片',
  uploadContractImgDes: '支持jpg/jpeg/png/bmp格式的合同图片',
  uploadDocuments: '上传文档',
  chatFileUploading: '文件正在上传，请稍后再试',
  chatFileFail: '请先删除上传错误的文件',
  fileReady: '准备上传...',
  fileUploading: '上传中...',
  fileFail: '上传错误',
  fileGone: '原文件已不在，请重新添加',
  ondrelSpace: 'Ondrel空间',
  searchDocuments: '搜索文档',
}

/**
 * The type makes the compiler reject a key that is missing here or that zh lacks, so a new text
 * goes into both.
 */
const en: typeof zh = {
  uploadFile: 'File',
  uploadFileDes: 'Support pdf/doc/txt/md/ppt, etc., up to 100, 100MB each',
  uploadFileDesApp: 'Support pdf/doc/txt/md, etc., up to 3, 10MB each',
  uploadFileDesMelvar: 'Support pdf/doc/txt, up to 100, 10MB each',
  uploadPicsDes: 'Identify image content, support JPG, PNG, JPEG formats, upload up to 4 images',
  uploadAVFilesDes: 'Supports mp3/wav/mp4/avi and other audio and video, with a maximum of 1GB each',
  uploadOcrDes: 'Identify text content, support JPG, PNG, BMP formats, upload up to 100 images',
  uploadContractFile: 'Contract file',
  uploadContractFileDes: 'Support contracts in doc/docx/pdf format',
  uploadContractImg: 'Contract picture',
  uploadContractImgDes: 'Support pictures of contracts in jpg/jpeg/png/bmp format',
  uploadDocuments: 'Upload documents',
  chatFileUploading: 'File is uploading',
  chatFileFail: 'Please delete the wrongly uploaded file first',
  fileReady: 'Ready to upload......',
  fileUploading: 'Uploading...',
  fileFail: 'Upload error',
  fileGone: 'The file is no longer here. Please add it again',
  ondrelSpace: 'Ondrel Space',
  searchDocuments: 'Search documents',
}

/**
 * Chosen once, when the module loads; a locale that changes later doesn't alter this object.
 */
export const uploadTexts = { zh, en }[persistedLocale]
