import { openLink } from '../../shell/openLink'
import { Row, RowList } from '../../shell/ui/rows/Row'
import css from './lines.module.css'
import type { FoundSource } from './readSources'

/** Pages that an answer draws on. */
export const SourceRows = ({ sources }: { sources: readonly FoundSource[] }) => (
  <div className={css.rows}>
    <RowList label="来源">
      {sources.map(({ name, address }, index) => (
        <Row
          key={index}
          title={name}
          end={address && new URL(address).host}
          onOpen={address ? () => openLink(address) : undefined}
        />
      ))}
    </RowList>
  </div>
)
