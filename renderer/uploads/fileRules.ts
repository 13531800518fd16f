/** Which files a place takes, and what the user is told of the others. Everything that takes files judges them here. */
import { extensionOf } from '../shell/utilities/fileKinds'

const MEGABYTE = 1024 * 1024

export interface FileKind {
  /** Extensions in lower case without their dots, or beginnings of types such as "image/". Absent: any file. */
  accept?: readonly string[]
  /** Megabytes of one file. */
  size?: number
  tooLarge?: string
}

/** The sentences are for places with words of their own. */
export interface FileRules {
  /** Of the first kind that accepts a file it has the limit. Absent: any file. */
  kinds?: readonly FileKind[]
  wrongKind?: string
  /** Files in the list, and that many are taken of too many when `fillsUp`. Otherwise none is. */
  count?: number
  fillsUp?: boolean
  tooMany?: string
  /** For services that store files by their names, and want less than the limit. */
  isStrict?: boolean
}

export interface JudgedFile {
  name: string
  /** Bytes. */
  size: number
  /** Media type. */
  type?: string
}

export interface Judgement<T> {
  taken: T[]
  /** Each reason once, however many files it holds for. */
  refusals: string[]
}

/** @param listed how many files the list holds already */
export function judge<T extends JudgedFile>(files: readonly T[], rules: FileRules, listed = 0): Judgement<T> {
  const { count = Infinity, fillsUp = false, tooMany = `最多上传${count}个文件` } = rules
  const room = Math.max(0, count - listed)
  if (files.length > room && !fillsUp) return { taken: [], refusals: [tooMany] }
  const refusals = new Set<string>()
  const taken = files.filter((file) => {
    const refusal = refusalOf(file, rules)
    if (refusal) refusals.add(refusal)
    return !refusal
  })
  if (taken.length > room) refusals.add(tooMany)
  return { taken: taken.slice(0, room), refusals: [...refusals] }
}

const LONGEST_NAME = 255

function refusalOf(file: JudgedFile, rules: FileRules): string | undefined {
  const { kinds, wrongKind = '请上传正确格式的文件', isStrict = false } = rules
  if (!kinds) return undefined
  const kind = kinds.find(({ accept }) => accept?.some((one) => isOf(file, one)) ?? true)
  if (!kind) return wrongKind
  const { size = Infinity, tooLarge = `单个文件不得超过${size}M` } = kind
  const most = size * MEGABYTE
  if (file.size > most || (isStrict && file.size === most)) return tooLarge
  if (isStrict && file.name.length > LONGEST_NAME) return '文件名过长，请缩短文件名'
  if (isStrict && /[/\\:*?"<>|]/.test(file.name)) return '文件名包含非法字符'
  return undefined
}

const isOf = ({ name, type = '' }: JudgedFile, accepted: string): boolean =>
  accepted.includes('/') ? type.startsWith(accepted) : extensionOf(name) === accepted

/** For the system's file dialog. */
export const acceptOf = ({ kinds = [] }: FileRules): string =>
  kinds
    .flatMap(({ accept = [] }) => accept)
    .map((one) => (one.endsWith('/') ? `${one}*` : one.includes('/') ? one : `.${one}`))
    .join()
