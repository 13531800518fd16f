import { useState } from 'react'
import { liveTurnOf } from '../answers'
import { type ChatSession, type ChatState, isBusy, useChat, splitTurn } from '../conversation'

/** Tells screen readers how an answer is getting on, since its text isn't read out piece by piece. */
export function Announcement({ session }: { session: ChatSession }) {
  const progress = useChat(session, progressOf)
  const [wasRunning, setWasRunning] = useState(false)
  if (progress && !wasRunning) setWasRunning(true)
  return (
    <p role="status" className="visually-hidden">
      {progress || (wasRunning && '回答已结束')}
    </p>
  )
}

function progressOf(state: ChatState): string {
  const live = liveTurnOf(state)
  // answers of the older protocol are no turns
  if (!live) return state.answerLoading ? '正在思考' : isBusy(state) ? '正在生成' : ''
  return splitTurn(live).answer ? '正在生成' : '正在思考'
}
