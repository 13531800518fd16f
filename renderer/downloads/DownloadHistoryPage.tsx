import { DownloadHistory } from './DownloadHistory'
import css from './DownloadHistoryPage.module.css'

/** The same list in a tab. */
export const DownloadHistoryPage = () => (
  <main className={css.page}>
    {/* the title bar shows it */}
    <h1 className="visually-hidden">下载记录</h1>
    <DownloadHistory />
  </main>
)
