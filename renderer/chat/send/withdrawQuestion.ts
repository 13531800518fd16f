import type { ChatPage } from './ChatPage'

/** Takes back a question that hasn't gone: it leaves the conversation, and its text returns to the composer. */
export function withdrawQuestion(page: ChatPage): void {
  const { pending } = page
  if (!pending) return
  page.supersede()
  page.session.update({ live: null, pending: false })
  page.tellAnswerState({ loading: false, complete: true })
  if (!pending.reanswer) page.returnToComposer(pending.text)
}
