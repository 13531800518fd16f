/*
 * Shows a tool use as its title alone, or, for a search, as that title over a foldable list of the
 * sources found.
 */
import { joinDeskToolNames, type ThinkPeriod } from '../../conversation'
import { Running } from '../process/Running'
import { SourceRows } from '../sources/SourceRows'
import { readSources } from '../sources/readSources'
import { Foldable } from '../pieces/Foldable'

interface ToolUsePanelProps {
  pluginInfo: ThinkPeriod['detail']
  category: string
  isLoading: boolean
}

/** The use of a tool between two thoughts; a search can show what it found. */
export function ToolUsePanel({ pluginInfo, category, isLoading }: ToolUsePanelProps) {
  // The fallback is the text of an empty list, so joinDeskToolNames gets a string even when no
  // tools were recorded.
  const title = `使用工具：${joinDeskToolNames(pluginInfo.allTools ?? '[]')}`
  if (category !== 'brant_search') return isLoading ? <Running>{title}</Running> : title
  return (
    <Foldable title={title} running={isLoading} startsOpen>
      <SourceRows sources={readSources(pluginInfo.traceSource)} />
    </Foldable>
  )
}
