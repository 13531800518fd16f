import type { ReportPage } from '../../../answers'
import { closeBeside } from '../../../preview'
import { openLink } from '../../../shell/openLink'
import { PanelHeader } from '../../../shell/ui/floating/PanelHeader'
import css from './report.module.css'

/** The pages that a report cites. */
export const SearchResultsPanel = ({ pages }: { pages: readonly ReportPage[] }) => (
  <div className={css.panel}>
    <PanelHeader title="搜索结果" onClose={closeBeside} />
    <ul className={css.results}>
      {pages.map(({ id, title, summary, url }, index) => (
        <li key={index}>
          <button type="button" title={summary} onClick={() => openLink(url)}>
            <span className={css.number}>{id}</span>
            <span>
              <strong>{title}</strong>
              <small>{summary}</small>
            </span>
          </button>
        </li>
      ))}
    </ul>
  </div>
)
