/** Rounds of one conversation for a share link. */
export interface ShareSelection {
  chatId: number
  /** In display order, each once. */
  reqList: string[]
}

/** One chosen round; the page may keep more in it. */
export interface ShareEntry {
  conversationId: number
  reqId: string
  shareOrder?: number
}

export const MOST_ROUNDS = 50
export const TOO_MANY_ROUNDS = `最多选择${MOST_ROUNDS}轮对话`
const LONGEST_ID = 256

/** Throws an error that tells what is wrong with the selection. */
export function validateShareSelection(entries: readonly ShareEntry[] | null | undefined): ShareSelection {
  const [first] = entries ?? []
  if (!entries || !first) throw new Error('请先选择需要分享的对话')
  if (entries.length > MOST_ROUNDS) throw new Error(TOO_MANY_ROUNDS)
  const chatId = Number(first.conversationId)
  if (!(chatId > 0)) throw new Error('分享会话标识无效')

  const inOrder = entries.toSorted((one, other) => placeOf(one) - placeOf(other) || 0)
  const reqList = inOrder.map((entry) => {
    if (Number(entry.conversationId) !== chatId) throw new Error('请选择同一会话中的对话')
    const reqId = entry.reqId.trim()
    if (!reqId || reqId.length > LONGEST_ID || reqId.includes('/')) throw new Error('分享轮次标识无效')
    return reqId
  })
  return { chatId, reqList: [...new Set(reqList)] }
}

/** Rounds without a place come last. */
const placeOf = ({ shareOrder }: ShareEntry): number => shareOrder ?? Number.MAX_SAFE_INTEGER
