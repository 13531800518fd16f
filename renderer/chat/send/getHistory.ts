import { getChatHistoryTreeList } from '../../shell/api'
import { mergeChatList, normalizeNewHistoryLists, numberRecords, WHOLE_CONVERSATION } from '../history'
import type { DialogTreeItem } from '../records'
import type { ChatPage } from './ChatPage'

const idle = { loading: false, failed: false, error: '' }

/** Loads the open conversation. True when it is shown; a later load or another conversation makes this one void. */
export async function getHistory(page: ChatPage): Promise<boolean> {
  const { session } = page
  const { chatId } = session.state
  if (!chatId) return false
  const turn = ++session.generations.history
  const isNewest = () => turn === session.generations.history
  session.update(({ history }) => ({ history: { ...history, loading: true } }))
  try {
    const stored = await getChatHistoryTreeList(chatId)
    if (!isNewest()) return false
    if (!stored) throw new Error('The service has no such conversation')
    showHistory(page, numberRecords(normalizeNewHistoryLists(stored)))
    return true
  } catch (error) {
    if (!isNewest()) return false
    console.warn('The conversation was not loaded', error)
    session.update({ history: { loading: false, failed: true, error: '历史对话加载失败，请重试' } })
    return false
  }
}

function showHistory({ session, desk }: ChatPage, trees: DialogTreeItem[]): void {
  const merged = mergeChatList(session.state, trees, WHOLE_CONVERSATION)
  session.update({
    trees,
    mergedList: merged?.mergedList ?? [],
    turns: trees.flatMap(({ normalizedNewHistoryTurns = [] }) => normalizedNewHistoryTurns),
    history: idle,
  })
  if (merged?.loaded === 1) desk.onRename().catch((error: unknown) => console.warn('The list was not loaded', error))
}
