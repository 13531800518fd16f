/** Why a file can't be shown. */
export type Failure =
  | 'unreachable'
  | 'slow'
  | 'missing'
  | 'empty'
  | 'large'
  | 'swelling'
  | 'locked'
  | 'older'
  | 'damaged'

/**
 * Thrown where the reason is known; `failureOf` hands that reason on unchanged.
 */
export class UnreadableFile extends Error {
  override readonly name = 'UnreadableFile'
  constructor(readonly reason: Failure) {
    super(`The file is ${reason}`)
  }
}

/** Whatever a viewer stumbles over lies in the file. */
export function failureOf(error: unknown): Failure {
  // Known reasons pass without a log entry. Anything else, even a mistake in a viewer's own code,
  // is logged and counts as damaged, so the warning is the only trace of its real cause.
  if (error instanceof UnreadableFile) return error.reason
  console.warn('A file could not be shown:', error)
  return 'damaged'
}

/**
 * The `Record` type makes a new `Failure` without its texts a type error.
 */
export const failureTexts: Record<Failure, { title: string; advice: string }> = {
  unreachable: { title: '没能打开文件', advice: '检查网络后再试。' },
  slow: { title: '没能及时打开文件', advice: '可以重试，或保存后用其他软件打开。' },
  missing: { title: '找不到这个文件', advice: '它可能已被删除，或链接已经过期。' },
  empty: { title: '这个文件是空的', advice: '里面没有可以显示的内容。' },
  large: { title: '文件太大，不能在这里显示', advice: '保存后用其他软件打开。' },
  swelling: { title: '文件展开后太大，不能在这里显示', advice: '来历不明的文件最好不要打开。' },
  locked: { title: '文件有密码', advice: '保存后用其他软件输入密码打开。' },
  older: { title: '这是旧格式的文件，不能在这里显示', advice: '保存后用其他软件打开。' },
  damaged: { title: '文件已损坏，或不是它名字所说的类型', advice: '可以保存后用其他软件试试。' },
}
