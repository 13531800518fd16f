/** The rules for files that go to the chat, the reader or the personal space. */
import { type FileKind, type FileRules, judge, type JudgedFile, type Judgement } from './fileRules'
import { FILE_TYPE, SPACE_FILE } from './uploadTables'
import { acceptedBy, UPLOAD_RULES, type UploadLimitOptions, type UploadType } from './uploadTypes'

export interface UploadFacts {
  /** Files that the list holds already; for `customDocument` those that came by the same button. */
  listed: number
  limits?: UploadLimitOptions
  /** In branded writing documents are smaller. */
  isWriting?: boolean
  /** A thesis is one file. */
  isThesis?: boolean
  /** The service takes no more files today. */
  isDayOver?: boolean
}

const GIGABYTE = 1024
const documentTypes = new Set<UploadType>(['MultiDocument', 'DEEP_REPORT'])
/** Of these a question takes a few small ones. */
const shortTypes = new Set<UploadType>(['MultiDocumentone', 'MultiDocumentPpt'])

/** Which of the chosen files may be uploaded. */
export function judgeFiles<T extends JudgedFile>(
  type: UploadType,
  files: readonly T[],
  facts: UploadFacts,
): Judgement<T> {
  const { batch = Infinity } = UPLOAD_RULES[type]
  if (files.length > batch) {
    return {
      taken: [],
      refusals: [type === 'PersonalSpace' ? '单次上传文件数量超出限制' : `单次最多上传${batch}个文件`],
    }
  }
  if (facts.isDayOver) return { taken: [], refusals: ['每日上传文件数量超出限制'] }
  return judge(files, rulesOf(type, facts), facts.listed)
}

/** Also for an `UploadQueue` that takes what a list of the chat takes. */
export const rulesOf = (type: UploadType, facts: Omit<UploadFacts, 'listed'> = {}): FileRules => ({
  ...kindsFor(type, facts),
  ...countFor(type, facts),
})

/** Files that come from elsewhere are judged by their size alone. */
export function judgeSizes<T extends JudgedFile>(
  type: UploadType,
  files: readonly T[],
  { isWriting }: Pick<UploadFacts, 'isWriting'>,
): Judgement<T> {
  const kinds = kindsOf(type, isWriting)
  const { size, tooLarge } = kinds.at(-1)!
  return judge(files, { kinds: [...kinds, { size, tooLarge }] })
}

function kindsFor(
  type: UploadType,
  { limits, isWriting }: Omit<UploadFacts, 'listed'>,
): Pick<FileRules, 'kinds' | 'wrongKind'> {
  const kinds = kindsOf(type, isWriting)
  if (!limits) return { kinds }
  const { acceptFile, fileSizeLimit = 10 } = limits
  const wanted = acceptFile?.split(',').map((one) => one.trim().replace(/^\./, ''))
  return {
    kinds: kinds.map(({ accept = [], size = Infinity, tooLarge }) => ({
      accept: accept.filter((one) => wanted?.includes(one) ?? true),
      ...(fileSizeLimit <= size ? { size: fileSizeLimit } : { size, tooLarge }),
    })),
    wrongKind: wanted && `暂只支持添加${wanted.join('/')}文件`,
  }
}

/** The last one holds for whatever else is taken. */
function kindsOf(type: UploadType, isWriting = false): FileKind[] {
  if (type === 'AllFiles') {
    return [
      { accept: FILE_TYPE.LongVideo, size: GIGABYTE, tooLarge: '单个视频不得超过1G' },
      { accept: FILE_TYPE.LongAudio, size: GIGABYTE, tooLarge: '单个音频不得超过1G' },
      { accept: acceptedBy(type), size: 100 },
    ]
  }
  if (type === 'PersonalSpace') {
    return [
      { accept: SPACE_FILE.DOCUMENT, size: 100, tooLarge: '单个文档不得超过100M' },
      { accept: [...SPACE_FILE.AUDIO, ...SPACE_FILE.IMAGE], size: GIGABYTE, tooLarge: '不得超过1G' },
      { accept: SPACE_FILE.OCR },
    ]
  }
  if (shortTypes.has(type)) return [{ accept: acceptedBy(type), size: 10 }]
  const size = documentTypes.has(type) ? (isWriting ? 10 : 100) : UPLOAD_RULES[type].size
  return [{ accept: acceptedBy(type), size, tooLarge: `单个文档不得超过${size}M` }]
}

function countFor(
  type: UploadType,
  { limits, isThesis }: Omit<UploadFacts, 'listed'>,
): Pick<FileRules, 'count' | 'tooMany'> {
  if (type === 'customDocument') return { count: limits?.fileNumLimit }
  if (isThesis && shortTypes.has(type)) return { count: 1, tooMany: '最多上传1篇论文' }
  const { count } = UPLOAD_RULES[type]
  return { count, tooMany: type === 'ContractImg' ? `最多上传${count}张图片` : undefined }
}
