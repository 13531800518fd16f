import { PageHeader } from '../shell/ui/PageHeader'
import { DownloadHistory } from './DownloadHistory'
import css from './DownloadHistoryPage.module.css'

/** The same list in a tab. */
export const DownloadHistoryPage = () => (
  <main className={css.page}>
    <PageHeader title="下载记录" />
    <DownloadHistory />
  </main>
)
