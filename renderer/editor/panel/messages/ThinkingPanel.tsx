import { useEffect, useState } from 'react'
import { Foldable } from '../../../answers'
import { formatDuration } from '../../chat/chatMessages'
import type { EditorChatMessage } from '../../chat/EditorChatMessage'
import { thinkingTimeOf, thoughtsOf } from './answerState'
import css from './messages.module.css'

/** Thoughts that pause for so long are over, though the service hasn't said so. */
const QUIET_MS = 5_000

/** Those that the reader has closed: they stay so while their answer changes its kind or is far from the screen. */
const closed = new Set<string>()

/** What the assistant thought, open until the reader closes it. */
export function ThinkingPanel({ message }: { message: EditorChatMessage }) {
  const { id, status } = message
  const thoughts = thoughtsOf(message)
  const isThinking = status === 'thinking'
  const quietTime = useQuietTime(isThinking ? thoughts.trim() : '', message.metadata.thinkingStartTime)
  if (!thoughts.trim() && !isThinking) return null
  const isOver = !isThinking || quietTime !== undefined
  const time = isThinking ? quietTime : thinkingTimeOf(message)
  return (
    <Foldable
      title={isOver ? `R7 思考已完毕${time ? ` · ${time}` : ''}` : 'AI正在思考...'}
      running={!isOver}
      startsOpen={!closed.has(id)}
      onToggle={(isOpen) => (isOpen ? closed.delete(id) : closed.add(id))}
    >
      <p className={css.thoughts}>{thoughts.trim() || '正在分析问题...'}</p>
    </Foldable>
  )
}

/** How long the thoughts took, once nothing has come for a while. */
function useQuietTime(thoughts: string, startTime = 0): string | undefined {
  const [quiet, setQuiet] = useState({ thoughts: '', time: '' })
  useEffect(() => {
    if (!thoughts) return
    const timer = setTimeout(() => {
      const taken = startTime && Date.now() - startTime
      setQuiet({ thoughts, time: taken < 1_000 ? '' : formatDuration(taken) })
    }, QUIET_MS)
    return () => clearTimeout(timer)
  }, [thoughts, startTime])
  return thoughts && quiet.thoughts === thoughts ? quiet.time : undefined
}
