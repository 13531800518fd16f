import type { Id } from '../../shared/service/endpoint'
import { NotThereYet } from '../shell/NotThereYet'

/** Shows a conversation of a retired feature; it can't be continued. */
export function HistoryRecordReader(_props: { chatId: Id }) {
  return <NotThereYet what="历史记录阅读" />
}
