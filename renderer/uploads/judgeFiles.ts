import { CHAT_TYPE } from '../../shared/files'
import { extensionOf } from '../shell/utilities/fileKinds'
import {
  businessTypeOf,
  isMedia,
  isTaken,
  spaceKindOf,
  UPLOAD_RULES,
  type UploadLimitOptions,
  type UploadType,
} from './uploadTypes'

export interface JudgedFile {
  name: string
  /** Bytes. */
  size: number
}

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

interface Judgement<T> {
  taken: T[]
  /** Each reason once, however many files it holds for. */
  refusals: string[]
}

const MEGABYTE = 1024 * 1024
const documentTypes = new Set<UploadType>(['MultiDocument', 'MultiDocumentone', 'MultiDocumentPpt', 'DEEP_REPORT'])

/** Which of the chosen files may be uploaded. */
export function judgeFiles<T extends JudgedFile>(
  type: UploadType,
  files: readonly T[],
  facts: UploadFacts,
): Judgement<T> {
  return sift(files, (file) => refusalOfChoice(type, file, files.length, facts) ?? refusalOfSize(type, file, facts))
}

/** Files that come from elsewhere are judged by their size alone. */
export const judgeSizes = <T extends JudgedFile>(
  type: UploadType,
  files: readonly T[],
  facts: Omit<UploadFacts, 'listed'>,
) => sift(files, (file) => refusalOfSize(type, file, facts))

function sift<T>(files: readonly T[], refusalOf: (file: T) => string | undefined): Judgement<T> {
  const refusals = new Set<string>()
  const taken = files.filter((file) => {
    const refusal = refusalOf(file)
    if (refusal) refusals.add(refusal)
    return !refusal
  })
  return { taken, refusals: [...refusals] }
}

function refusalOfChoice(type: UploadType, { name, size }: JudgedFile, chosen: number, facts: UploadFacts) {
  const { limits, listed, isThesis, isDayOver } = facts
  const extension = extensionOf(name)
  const total = listed + chosen
  const { count = Infinity, batch = Infinity } = UPLOAD_RULES[type]
  if (chosen > batch) return type === 'PersonalSpace' ? '单次上传文件数量超出限制' : `单次最多上传${batch}个文件`
  if (limits?.acceptFile) {
    const accepted = limits.acceptFile.split(',').map((one) => one.trim().replace(/^\./, ''))
    if (!accepted.includes(extension)) return `暂只支持添加${accepted.join('/')}文件`
  }
  if (type === 'customDocument' && total > (limits?.fileNumLimit ?? Infinity))
    return `最多上传${limits?.fileNumLimit}个文件`
  if (limits) {
    const { fileSizeLimit = 10 } = limits
    if (size > fileSizeLimit * MEGABYTE) return `单个文件不得超过${fileSizeLimit}M`
  }
  const isShort = type === 'MultiDocumentone' || type === 'MultiDocumentPpt'
  if (isShort && size > 10 * MEGABYTE) return '单个文件不得超过10M'
  if (isDayOver) return '每日上传文件数量超出限制'
  if (!isTaken(type, extension)) return '请上传正确格式的文件'
  if (isShort && isThesis) return total > 1 ? '最多上传1篇论文' : undefined
  if (total <= count) return undefined
  return type === 'ContractImg' ? `最多上传${count}张图片` : `最多上传${count}个文件`
}

function refusalOfSize(type: UploadType, { name, size }: JudgedFile, { isWriting }: Omit<UploadFacts, 'listed'>) {
  if (type === 'AllFiles') {
    const kind = businessTypeOf(type, name)
    if (isMedia(kind)) {
      return size > 1024 * MEGABYTE ? `单个${kind === CHAT_TYPE.LongVideo ? '视频' : '音频'}不得超过1G` : undefined
    }
    return size > 100 * MEGABYTE ? '单个文件不得超过100M' : undefined
  }
  if (type === 'PersonalSpace') {
    const kind = spaceKindOf(extensionOf(name))
    if (kind === 'DOCUMENT' && size > 100 * MEGABYTE) return '单个文档不得超过100M'
    return (kind === 'AUDIO' || kind === 'IMAGE') && size > 1024 * MEGABYTE ? '不得超过1G' : undefined
  }
  const isDocument = documentTypes.has(type)
  const limit = isDocument ? (isWriting ? 10 : 100) : (UPLOAD_RULES[type].size ?? Infinity)
  return size > limit * MEGABYTE ? `单个文档不得超过${limit}M` : undefined
}
