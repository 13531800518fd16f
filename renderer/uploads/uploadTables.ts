import { CHAT_TYPE } from '../../shared/files'
import { olderAnswerPaths } from '../../shared/service/answerStreams'
import { configuration } from '../shell/configuration'

const TEXTS = ['pdf', 'doc', 'docx', 'txt', 'md']
const SLIDES = ['pptx', 'pptsx']
const AUDIO = ['mp3', 'wav', 'pcm', 'aac', 'opus', 'flac', 'ogg', 'm4a', 'amr', 'speex']
const VIDEO = ['mp4', 'mov', 'wmv', 'avi', 'rmvb']

/** The extensions that each kind of upload accepts. */
export const FILE_TYPE = {
  MultiDocument: [...TEXTS, ...SLIDES],
  /** A single document. */
  MultiDocumentone: TEXTS,
  MultiDocumentPpt: TEXTS,
  DEEP_REPORT: [...TEXTS, ...SLIDES],
  LongAudio: AUDIO,
  LongVideo: VIDEO,
  OCR: ['jpg', 'png', 'bmp'],
  ContractFile: ['doc', 'docx', 'pdf'],
  ContractImg: ['jpg', 'jpeg', 'png', 'bmp'],
  Research: ['pdf'],
  Reading: ['pdf'],
  DataAnalysis: ['xlsx'],
  DocBot: TEXTS,
  customDocument: [...TEXTS, 'ppt', ...SLIDES, 'jpg', 'jpeg', 'png', 'bmp', 'xls', 'xlsx', 'csv'],
} satisfies Record<string, string[]>

/** Kinds of files in the personal space. "IMAGE" are videos, "OCR" pictures: the service knows them by these names. */
export enum ENUM_SPACE_FILE {
  OTHER = 0,
  DOCUMENT = 1,
  IMAGE = 2,
  AUDIO = 3,
  OCR = 4,
}

export const SPACE_FILE = {
  DOCUMENT: [...TEXTS, 'xlsx', ...SLIDES],
  IMAGE: VIDEO,
  AUDIO: [...AUDIO, 'lyb', 'ac3', 'ape', 'wma'],
  OCR: ['jpg', 'png', 'bmp', 'jpeg', 'svg', 'tiff', 'webp'],
} satisfies Partial<Record<keyof typeof ENUM_SPACE_FILE, string[]>>

/** Document formats that each action on selected files of the personal space accepts. */
export const DOC_CAN_ACTION = {
  write: ['word', 'pdf', 'txt', 'md', 'ppt', 'docx', 'doc'],
  img: ['jpg', 'png', 'bmp', 'jpeg'],
  // slides can't be a reference for slides
  ppt: ['pdf', 'word', 'txt', 'md', 'docx', 'doc'],
  excel: ['xlsx', 'excel'],
  trans: ['word', 'pdf', 'txt', 'md', 'ppt', 'docx', 'doc'],
}

const ask = `${configuration.serviceOrigin}/${olderAnswerPaths.files}`
const askAgain = `${configuration.serviceOrigin}/${olderAnswerPaths.filesAgain}`
const sameForAll = [
  CHAT_TYPE.MultiDocument,
  CHAT_TYPE.LongAudio,
  CHAT_TYPE.LongVideo,
  CHAT_TYPE.OCR,
  CHAT_TYPE.ExtraLink,
  CHAT_TYPE.OCR_TRANS,
  CHAT_TYPE.OCR_MD,
  CHAT_TYPE.LIGHT_APP_OCR,
  CHAT_TYPE.IMAGE,
  CHAT_TYPE.DOCUMENT,
]
type Addresses = Partial<Record<CHAT_TYPE, string>>
const each = (address: string): Addresses => Object.fromEntries(sameForAll.map((type) => [type, address]))

/** Where questions about files go. A kind without an address uses the endpoint of ordinary questions. */
export const CHAT_TYPE_URL_MAP: { normal: Addresses; reAnswer: Addresses } = {
  normal: { ...each(ask), [CHAT_TYPE.DocBot]: ask, [CHAT_TYPE.DEEP_REPORT]: ask },
  reAnswer: {
    ...each(askAgain),
    [CHAT_TYPE.DocBot]: `${configuration.serviceOrigin}/${olderAnswerPaths.documentAgain}`,
  },
}
