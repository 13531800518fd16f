import { memo, useContext, useMemo } from 'react'
import { conversationTexts as texts } from '../../conversation'
import { Foldable } from '../pieces/Foldable'
import css from './lines.module.css'
import { PageSlots } from '../pieces/pageSlots'
import { readSources } from './readSources'
import { SourceRows } from './SourceRows'

interface TraceSourceListProps {
  /** JSON, as the answer holds it. */
  traceSource: unknown
  /** The sources are counted, not shown. */
  clickBanned?: boolean
}

/** The pages that a search answer draws on. */
export const TraceSourceList = memo(function TraceSourceList({ traceSource, clickBanned }: TraceSourceListProps) {
  const sources = useMemo(() => readSources(traceSource), [traceSource])
  const { sourcesTitle = texts.sourcesFound } = useContext(PageSlots)
  if (sources.length === 0) return null
  const title = sourcesTitle(sources.length)
  return (
    <div className={css.sources}>
      {clickBanned ? (
        title
      ) : (
        <Foldable title={title}>
          <SourceRows sources={sources} />
        </Foldable>
      )}
    </div>
  )
})
