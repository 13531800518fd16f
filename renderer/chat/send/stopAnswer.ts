import { popups } from '../../shell/popups'
import type { ChatPage } from './ChatPage'
import { withdrawQuestion } from './withdrawQuestion'

/** Ends the current answer, however far it has come. */
export function stopAnswer(page: ChatPage): void {
  if (page.pending) return withdrawQuestion(page)
  page.telemetry?.stopRequested()
  if (!page.stream) page.isStopWanted = true
  page.stream?.stop().catch(() => void popups.message.error('停止失败，请重试'))
}
