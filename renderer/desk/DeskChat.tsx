import { ChatWindow } from '../chat/ChatWindow'
import type { ChatWindowProps } from '../chat/chatWindowProps'
import { AnswerPlacesContext } from '../conversation'
import { HistoryRecordReader } from '../conversation/reader/HistoryRecordReader'
import type { Id } from '../../shared/service/endpoint'
import { chatPlaces } from './chatPlaces'

/** The chat page with what every room adds to it. Loaded when it is first needed. */
export const DeskChat = (props: ChatWindowProps) => <ChatWindow {...props} places={chatPlaces} />

export const DeskReader = ({ chatId }: { chatId: Id }) => (
  <AnswerPlacesContext value={chatPlaces.answers}>
    <HistoryRecordReader chatId={chatId} />
  </AnswerPlacesContext>
)
