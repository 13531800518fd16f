import { joinDeskToolNames } from '../../conversation'
import { Running } from '../process/Running'
import css from './lines.module.css'

interface ToolUseLineProps {
  /** JSON, as the answer holds it. */
  allToolsList: string
  /** The answer is still coming. */
  loading?: boolean
}

/** Names the tools that an answer used. */
export function ToolUseLine({ allToolsList, loading = false }: ToolUseLineProps) {
  const text = `使用工具： ${joinDeskToolNames(allToolsList).trim()}`
  return <p className={css.line}>{loading ? <Running>{text}</Running> : text}</p>
}
