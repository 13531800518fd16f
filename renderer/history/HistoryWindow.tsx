/*
 * Shows the first conversations of the merged history, or loading rows, an empty note or a failure
 * notice while there are none. useHistory supplies both lists and the load state, and entriesOf
 * joins them in order. A click on an entry or on the link to the full history closes the window
 * only if the opening succeeded.
 */
import type { ChatListItem } from '../../shared/service/conversations'
import { listedName } from '../conversationList'
import { hasOpened } from '../shell/hasOpened'
import { ask, tell } from '../shell/host'
import { ListPanel } from '../shell/ui/rows/ListPanel'
import { LoadingRows } from '../shell/ui/page/LoadingRows'
import { Row, RowList } from '../shell/ui/rows/Row'
import { StateNotice } from '../shell/ui/page/StateNotice'
import { EntryIcon } from './EntryIcon'
import { openFromTab } from './openFromTab'
import { entriesOf } from './timeline'
import { reloadHistory, useHistory } from './useHistory'

/**
 * With 12 entries the first 8 are listed; the link to the full history comes from 4 entries on,
 * even when nothing is cut off.
 */
const MOST = 8
/** With so few, the whole history has nothing to add. */
const FEW = 3

const hide = (): void => tell('menu-panel:close', 'history')

/**
 * A failed opening leaves the window up, so another entry can be chosen.
 */
async function open(item: ChatListItem): Promise<void> {
  if (await openFromTab(item)) hide()
}

async function openAll(): Promise<void> {
  if (await hasOpened(ask('tab:create-route', 'history', null))) hide()
}

/** The newest conversations in a small window. */
export function HistoryWindow() {
  const { general, mixed, state } = useHistory()
  const entries = entriesOf('all', general, mixed)
  // Entries win over the state: once there are some, a load that runs again or fails changes
  // nothing here.
  return (
    <ListPanel
      title="历史对话"
      dense
      more={entries.length > FEW ? { label: '查看更多', onClick: () => void openAll() } : undefined}
      onClose={hide}
    >
      {entries.length > 0 && (
        <RowList label="历史对话">
          {entries.slice(0, MOST).map((item) => (
            <Row
              key={item.id}
              icon={<EntryIcon item={item} size={24} />}
              title={<span title={listedName(item)}>{listedName(item)}</span>}
              onOpen={() => void open(item)}
            />
          ))}
        </RowList>
      )}
      {entries.length === 0 && state === 'loading' && <LoadingRows count={MOST} />}
      {entries.length === 0 && state === 'ready' && <p>暂无对话记录</p>}
      {entries.length === 0 && state === 'failed' && (
        <StateNotice
          kind="failed"
          title="没能加载历史对话"
          action={{ label: '重试', onClick: () => void reloadHistory() }}
        />
      )}
    </ListPanel>
  )
}
