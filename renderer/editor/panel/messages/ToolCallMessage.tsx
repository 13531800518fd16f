/*
 * Draws one tool call as a title with its name, time and status. What went in and came out can be
 * unfolded below it; a call with nothing to unfold is a plain line. Live and stored calls are
 * first brought to the same names.
 */
import { Foldable } from '../../../answers'
import type { ChatToolCall } from '../../chat/EditorChatMessage'
import css from './messages.module.css'
import { Missing } from './Missing'
import type { MessageProps } from './types'

const STATUS_TEXTS: Record<string, string> = {
  success: '执行成功',
  error: '执行失败',
  running: '正在执行...',
  pending: '等待执行',
}

/**
 * A status that the table doesn't list still gets words, as it is a free string.
 */
export const getToolStatusText = (status: string): string => STATUS_TEXTS[status] ?? '未知状态'

/** A tool that the assistant has used, with what it gave and got on demand. */
export function ToolCallMessage({ message: { content } }: MessageProps) {
  const { toolCall } = content
  if (!toolCall) return <Missing>[工具调用内容缺失]</Missing>
  const { name, duration, status } = readToolCall(toolCall)
  // Times below a second are left out; 2345 gives " (2.3s)".
  const time = duration >= 1_000 ? ` (${(duration / 1_000).toFixed(1)}s)` : ''
  const title = `${name}${time} · ${getToolStatusText(status)}`
  const sections = sectionsOf(toolCall)
  if (sections.length === 0) return <p className={css.tool}>{title}</p>
  return (
    <Foldable title={title} running={status === 'running'}>
      {sections.map(([label, value]) => (
        <section key={label} className={css.part} data-failed={label === '错误信息' || undefined}>
          <small>{label}</small>
          <pre>{typeof value === 'string' ? value : JSON.stringify(value, null, 2)}</pre>
        </section>
      ))}
    </Foldable>
  )
}

/** Stored calls have other names than live ones, and no status: they are over. */
const readToolCall = ({ toolName, name, duration, elapsedTime, status }: ChatToolCall) => ({
  name: toolName || name || 'unknown',
  duration: duration ?? elapsedTime ?? 0,
  status: status ?? 'success',
})

/**
 * Keeps the sections that have something to show: empty objects and lists, empty strings, null, 0
 * and false all drop out.
 */
function sectionsOf({ parameters, result, error, metadata }: ChatToolCall): [string, unknown][] {
  const isFilled = (value: unknown): boolean =>
    typeof value === 'object' && value !== null ? Object.keys(value).length > 0 : Boolean(value)
  // The labels are also the keys of the drawn sections, and the one for errors is compared by its
  // text to set data-failed, so a new wording must change in both places.
  const sections: [string, unknown][] = [
    ['调用参数', parameters],
    ['执行结果', result],
    ['错误信息', error],
    ['附加信息', metadata],
  ]
  return sections.filter(([, value]) => isFilled(value))
}
