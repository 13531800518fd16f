import { useEffect } from 'react'
import { ask } from '../shell/host'
import { Icon } from '../shell/ui/Icon'
import { PanelHeader } from '../shell/ui/PanelHeader'
import { RowList } from '../shell/ui/Row'
import { SmallWindow } from '../shell/ui/SmallWindow'
import css from './DownloadPanel.module.css'
import { ActiveDownloadRow, FinishedDownloadRow } from './DownloadRow'
import { useDownloads } from './useDownloads'
import { useGrowingList } from '../shell/useGrowingList'

const hide = (): void => void ask('download:hide-panel').catch((error: unknown) => console.error(error))

async function openHistory(): Promise<void> {
  try {
    await window.tabAPI?.createTabHash('settings', 'settings:downloads')
    hide()
  } catch (error) {
    console.error('打开下载记录失败:', error)
  }
}

/** Comes by itself when a download has ended. */
export function DownloadPanel() {
  const { active, history, loading } = useDownloads()
  const { shown, end } = useGrowingList(history)
  const listed = active.length + history.length
  useEffect(() => {
    ask('download:panel-height', listed).catch((error: unknown) => console.error(error))
  }, [listed])
  return (
    <SmallWindow label="下载记录" header={<PanelHeader level={1} title="下载记录" onClose={hide} />} onClose={hide}>
      <div className={css.list}>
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
      </div>
      <button type="button" className={css.all} onClick={() => void openHistory()}>
        <Icon name="space" size={16} />
        <span>完整的下载记录</span>
        <Icon name="chevron" size={16} />
      </button>
    </SmallWindow>
  )
}
