/** What each way of attaching files takes. */
import { CHAT_TYPE, type UploadFileRecord } from '../../shared/files'
import { extensionOf } from '../shell/utilities/fileKinds'
import { FILE_TYPE, SPACE_FILE } from './uploadTables'

type FileKind = keyof typeof FILE_TYPE
/** "PersonalSpace": kept there, with no conversation. */
export type UploadType = 'AllFiles' | 'PersonalSpace' | Exclude<FileKind, 'LongAudio' | 'LongVideo'>

export interface UploadRule {
  /** For the system's file dialog. */
  accept: string
  /** Megabytes of one file, where it isn't that of all documents. */
  size?: number
  /** Files of a question. */
  count?: number
  /** They are counted apart from the question's other files. */
  isApart?: boolean
  /** Files in one go. */
  batch?: number
}

const dotted = (extensions: readonly string[]): string => extensions.map((extension) => `.${extension}`).join()

const documents = dotted(FILE_TYPE.DEEP_REPORT)
const pictures = ['jpg', 'png', 'bmp', 'jpeg', 'svg', 'tiff', 'webp']
const chatFiles = { accept: documents, count: 100 }

export const UPLOAD_RULES: Readonly<Record<UploadType, UploadRule>> = {
  AllFiles: {
    ...chatFiles,
    accept: dotted([...FILE_TYPE.DEEP_REPORT, ...FILE_TYPE.LongAudio, ...FILE_TYPE.LongVideo, ...pictures]),
  },
  MultiDocument: chatFiles,
  DEEP_REPORT: chatFiles,
  MultiDocumentone: { accept: documents, count: 3, isApart: true },
  MultiDocumentPpt: { ...chatFiles, count: 3 },
  OCR: { ...chatFiles, accept: '.jpg,.png,.bmp' },
  ContractFile: { accept: '.doc,.docx,.pdf', size: 100, count: 2, isApart: true },
  ContractImg: { accept: '.jpg,.jpeg,.png,.bmp', count: 20, isApart: true },
  Research: { accept: '.pdf', size: 100, count: 1, isApart: true },
  DataAnalysis: { accept: '.xlsx', size: 10, count: 1, isApart: true },
  DocBot: { accept: '.pdf,.doc,.docx,.txt,.md', size: 100, count: 100, isApart: true },
  PersonalSpace: {
    accept: dotted(Object.values(SPACE_FILE).flat()),
    batch: 200,
  },
  Reading: { accept: '.pdf', size: 50, batch: 10 },
  /** Limits come with the feature that takes the files. */
  customDocument: { accept: '', isApart: true },
}

/** Limits of one button, over those of its type. */
export interface UploadLimitOptions {
  /** Extensions with their dots, joined by ",". */
  acceptFile?: string
  /** Megabytes. */
  fileSizeLimit?: number
  fileNumLimit?: number
  /** Sent with the file as its `businessType`. */
  uploadBusinessType?: number
}

const kinds = Object.keys(FILE_TYPE) as FileKind[]
const ownKinds = new Set<UploadType>(['DocBot', 'Research', 'DataAnalysis', 'DEEP_REPORT'])

export function acceptedBy(type: Exclude<UploadType, 'PersonalSpace'>): readonly string[] {
  return type === 'AllFiles' ? [...pictures, ...Object.values(FILE_TYPE).flat()] : FILE_TYPE[type]
}

export type SpaceKind = keyof typeof SPACE_FILE

/** The kind of a file in the personal space. */
export const spaceKindOf = (extension: string): SpaceKind | undefined =>
  (Object.keys(SPACE_FILE) as SpaceKind[]).find((kind) => (SPACE_FILE[kind] as string[]).includes(extension))

/** How the service uses a file; undefined for those that it merely keeps. */
export function businessTypeOf(type: UploadType, name: string): CHAT_TYPE | undefined {
  if (type === 'ContractFile' || type === 'ContractImg') return CHAT_TYPE.Contract
  const extension = extensionOf(name)
  const kind = ownKinds.has(type) ? type : kinds.find((one) => (FILE_TYPE[one] as string[]).includes(extension))
  if (type !== 'PersonalSpace' && (kind === 'ContractFile' || kind === 'ContractImg')) return CHAT_TYPE.Contract
  if (kind === 'MultiDocumentone' || kind === 'MultiDocumentPpt') return CHAT_TYPE.MultiDocument
  return kind && (CHAT_TYPE as unknown as Partial<Record<string, CHAT_TYPE>>)[kind]
}

const media = new Set([CHAT_TYPE.LongAudio, CHAT_TYPE.LongVideo])
/** Sound and films, which the service works on after the upload. */
export const isMedia = (businessType?: CHAT_TYPE): boolean => businessType !== undefined && media.has(businessType)

/** The same of a file, whose ending the service may not know how to use. */
export const isMediaFile = ({ businessType, type }: Pick<UploadFileRecord, 'businessType' | 'type'>): boolean =>
  type ? type === 'AUDIO' || type === 'IMAGE' : isMedia(businessType)
