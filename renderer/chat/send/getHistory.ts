import type { ChatPage } from './ChatPage'
import { readHistory } from './readHistory'
import { reconnectAnswerStream } from './reconnectAnswerStream'

/** Loads the open conversation, and returns to its answer if one is still being given. True when it is shown. */
export async function getHistory(page: ChatPage): Promise<boolean> {
  const { session } = page
  if (!session.state.chatId) return false
  const { history } = session.generations
  session.update((state) => ({ history: { ...state.history, loading: true } }))
  try {
    if (!(await readHistory(page))) return false
    session.update({ history: { loading: false, failed: false, error: '' } })
    void reconnectAnswerStream(page)
    return true
  } catch (error) {
    // another one may have begun meanwhile
    if (session.generations.history !== history + 1) return false
    console.warn('The conversation was not loaded', error)
    session.update({ history: { loading: false, failed: true, error: '历史对话加载失败，请重试' } })
    return false
  }
}
