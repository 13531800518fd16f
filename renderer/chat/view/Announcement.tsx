import { type ChatSession, type ChatState, useChat } from '../session/ChatSession'
import { liveTurnOf } from './timeline/useTimeline'

/** Tells screen readers how the answer is getting on; its text isn't read out piece by piece. */
export function Announcement({ session }: { session: ChatSession }) {
  const text = useChat(session, progressOf)
  return (
    <p role="status" className="visually-hidden">
      {text}
    </p>
  )
}

function progressOf(state: ChatState): string {
  const live = liveTurnOf(state)
  if (!live) return ''
  return live.answer ? '正在生成' : '正在思考'
}
