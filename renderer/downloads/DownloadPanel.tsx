/*
 * Shows the downloads in the small panel, which the host opens, sizes and hides. Records come from
 * useDownloads as on the full page, but without days and in compact rows. The panel reports how
 * many it lists and leaves the height to the host.
 */
import { useEffect } from 'react'
import { hasOpened } from '../shell/hasOpened'
import { ask } from '../shell/host'
import { ListPanel } from '../shell/ui/rows/ListPanel'
import { RowList } from '../shell/ui/rows/Row'
import { ActiveDownloadRow, FinishedDownloadRow } from './DownloadRow'
import { useDownloads } from './useDownloads'
import { useGrowingList } from '../shell/useGrowingList'

const hide = (): void => void ask('download:hide-panel').catch((error: unknown) => console.error(error))

async function openHistory(): Promise<void> {
  // The panel hides only once the tab has opened; after a failure it stays.
  if (await hasOpened(ask('tab:create-route', 'settings', 'settings:downloads'))) hide()
}

/** Comes by itself when a download begins and when it has ended. */
export function DownloadPanel() {
  const { active, history, loading } = useDownloads()
  const { shown, end } = useGrowingList(history)
  const listed = active.length + history.length
  // Sent only when the sum changes: a download that ends turns 1 + 4 into 0 + 5, and nothing is
  // reported.
  useEffect(() => {
    ask('download:panel-height', listed).catch((error: unknown) => console.error(error))
  }, [listed])
  // Active records are kept oldest first, so they are turned round to put the newest on top;
  // toReversed copies and leaves the state's array as it is.
  return (
    <ListPanel title="下载记录" more={{ label: '完整的下载记录', onClick: () => void openHistory() }} onClose={hide}>
      {listed > 0 && (
        <RowList label="下载">
          {active.toReversed().map((record) => (
            <ActiveDownloadRow key={record.id} record={record} compact />
          ))}
          {shown.map((record) => (
            <FinishedDownloadRow key={record.id} record={record} compact />
          ))}
        </RowList>
      )}
      {listed === 0 && loading !== 'loading' && <p>{loading === 'failed' ? '没能加载下载记录' : '暂无下载记录'}</p>}
      <div ref={end} />
    </ListPanel>
  )
}
