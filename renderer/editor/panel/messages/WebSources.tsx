/*
 * Shows a button with the number of pages behind an answer, which opens a drawer that lists them.
 * Both work on the same cleaned list, so the number on the button is the number of rows.
 */
import { Drawer } from 'antd'
import { useState } from 'react'
import { openLink } from '../../../shell/openLink'
import { PanelHeader } from '../../../shell/ui/floating/PanelHeader'
import { Row, RowList } from '../../../shell/ui/rows/Row'
import css from './messages.module.css'
import { hostOf, letterOf, readWebSources, type WebSource } from './readWebSources'

/** How many pages an answer draws on, and which. */
export function WebSources({ results }: { results: readonly unknown[] }) {
  // Stands before the early return, since hooks must run in the same order on every render.
  const [isOpen, setOpen] = useState(false)
  // Entries without a usable title or host are dropped here, so the count can be lower than the
  // length of the results.
  const sources = readWebSources(results)
  if (sources.length === 0) return null
  return (
    <>
      <button type="button" className={css.sources} aria-haspopup="dialog" onClick={() => setOpen(true)}>
        <span aria-hidden="true">
          {sources.slice(0, 3).map((source, index) => (
            <i key={index} title={source.title}>
              {letterOf(source)}
            </i>
          ))}
        </span>
        {sources.length}篇溯源
      </button>
      <WebSourcesDrawer sources={sources} isOpen={isOpen} onClose={() => setOpen(false)} />
    </>
  )
}

interface WebSourcesDrawerProps {
  sources: readonly WebSource[]
  isOpen: boolean
  onClose: () => void
}

/**
 * The drawer's own close button is off because the header brings one. A source with an empty
 * address stays in the list as a row that can't be opened.
 */
const WebSourcesDrawer = ({ sources, isOpen, onClose }: WebSourcesDrawerProps) => (
  <Drawer
    open={isOpen}
    placement="right"
    size="min(384px, 100vw)"
    closable={false}
    destroyOnHidden
    aria-label="网页来源"
    styles={{ body: { padding: 0 } }}
    onClose={onClose}
  >
    <PanelHeader title="网页来源" onClose={onClose} />
    <div className={css.sourceList}>
      <RowList label="网页来源">
        {sources.map((source, index) => (
          <Row
            key={index}
            icon={<i className={css.letter}>{letterOf(source)}</i>}
            title={source.title}
            note={hostOf(source.url)}
            onOpen={source.url ? () => openLink(source.url) : undefined}
          />
        ))}
      </RowList>
    </div>
  </Drawer>
)
