/*
 * Shows the whole list of downloads with a section for the active ones above one section for each
 * day. useDownloads supplies the records and keeps them current, useGrowingList decides how much
 * of the history is drawn, and groupByDay splits that part. Loading, failure and emptiness each
 * return early, so the list itself is drawn only with at least one record.
 */
import { LoadingRows } from '../shell/ui/page/LoadingRows'
import { RowGroup } from '../shell/ui/rows/Row'
import { Section } from '../shell/ui/page/Section'
import { StateNotice } from '../shell/ui/page/StateNotice'
import { groupByDay } from './downloadRules'
import { ActiveDownloadRow, FinishedDownloadRow } from './DownloadRow'
import { useDownloads } from './useDownloads'
import { useGrowingList } from '../shell/useGrowingList'

/** Every download: those under way, and the others by days. */
export function DownloadHistory() {
  const { active, history, loading, load } = useDownloads()
  const { shown, end } = useGrowingList(history)
  if (loading === 'loading') return <LoadingRows />
  // load never goes back to 'loading', so this notice stays during a retry until one succeeds.
  if (loading === 'failed')
    return <StateNotice kind="failed" title="没能加载下载记录" action={{ label: '重试', onClick: () => void load() }} />
  // Stands behind the two checks above, as the lists are also empty before the first answer.
  if (active.length + history.length === 0)
    return <StateNotice kind="empty" title="暂无下载记录" advice="从网页和对话中下载的文件会列在这里。" />
  return (
    <>
      {active.length > 0 && (
        <Section title="正在下载">
          <RowGroup>
            {active.map((record) => (
              <ActiveDownloadRow key={record.id} record={record} />
            ))}
          </RowGroup>
        </Section>
      )}
      {groupByDay(shown).map(([day, records]) => (
        <Section key={day} title={day}>
          <RowGroup>
            {records.map((record) => (
              <FinishedDownloadRow key={record.id} record={record} />
            ))}
          </RowGroup>
        </Section>
      ))}
      <div ref={end} />
    </>
  )
}
