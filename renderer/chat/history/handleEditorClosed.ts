import type { ChatPage } from '../ChatPage'

const TRY_MS = 3000
const MOST_TRIES = 7

/** The answer has got the card of its document: looks for it, since the service may need a while for a new conversation. */
export function handleEditorClosed(page: ChatPage): void {
  const { chatId } = page.session.state
  const load = async (left: number): Promise<void> => {
    const isElsewhere = page.session.state.chatId !== chatId
    if (!chatId || isElsewhere || (await page.reload()) || left === 0) return
    setTimeout(() => void load(left - 1), TRY_MS)
  }
  void load(MOST_TRIES - 1)
}
