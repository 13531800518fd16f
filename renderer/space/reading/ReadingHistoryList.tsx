/*
 * Loads the earlier readings, sorts them by period and shows a row with a checkbox for each. The
 * ticked ids are what both actions start from: chosen picks the loaded records they stand for, and
 * reading together or deleting works on these. Once the service has done either, reload clears the
 * ticks and fetches the list again. A request that fails before that leaves the ticks for another
 * try.
 */
import { Button, Checkbox } from 'antd'
import { useEffect, useEffectEvent, useState } from 'react'
import type { Id } from '../../../shared/service/endpoint'
import { onPush } from '../../shell/host'
import { popups } from '../../shell/popups'
import { tellFailure } from '../../shell/tellFailure'
import { DeleteConfirmModal } from '../../shell/ui/floating/DeleteConfirmModal'
import { LoadingRows } from '../../shell/ui/page/LoadingRows'
import { RowList } from '../../shell/ui/rows/Row'
import { Section } from '../../shell/ui/page/Section'
import { StateNotice } from '../../shell/ui/page/StateNotice'
import { useLoaded } from '../../shell/useLoaded'
import { toggled } from '../../shell/utilities'
import { openReading } from './openReader'
import css from './reading.module.css'
import { readingName } from './readerTexts'
import { createReaderSession, deleteReaderChatList, getReaderChatList } from './readingApi'
import { ReadingRow } from './ReadingRow'
import { readingTexts as texts } from './texts'
import { byPeriod } from './byPeriod'

/**
 * Counts documents, not ticked readings. The warning in readTogether spells out the same number,
 * so both must change together.
 */
const MOST = 10

/** What was read: to be opened again, several together, or deleted. */
export function ReadingHistoryList() {
  const { value: records, isFailed, retry: load } = useLoaded(async () => byPeriod(await getReaderChatList()))
  // Holds ids instead of records, so the ticks still fit after a refresh has brought new record
  // objects.
  const [ticked, setTicked] = useState<ReadonlySet<Id>>(new Set())
  const [isDeleting, setDeleting] = useState(false)
  // whoever comes back from a reading finds it here
  const refresh = useEffectEvent(load)
  // What onPush returns ends the subscription and serves as the effect's cleanup. It subscribes
  // once, yet refresh calls the load of the latest render.
  useEffect(() => onPush('tab:home-activated', () => refresh()), [])

  // A failure takes the whole place only when there is nothing to show; records that are already
  // there stay visible.
  if (isFailed && !records)
    return <StateNotice kind="failed" title={texts.failed} action={{ label: texts.retry, onClick: load }} />
  if (!records) return <LoadingRows />
  if (records.length === 0) return <StateNotice kind="empty" title={texts.nothing} />

  // Ticks whose reading has left the list drop out here: with 1, 2 and 3 ticked and 2 gone, two
  // are chosen.
  const chosen = records.filter(({ chatId }) => ticked.has(chatId))
  const reload = (): void => {
    setTicked(new Set())
    load()
  }
  const readTogether = async (): Promise<void> => {
    // A reading brings in all its documents, so one ticked row with two of them is enough, while
    // rows with 6 and 5 make 11 and are refused.
    const fileList = chosen.flatMap(({ fileIds }) => fileIds)
    if (fileList.length < 2) return void popups.message.warning('请选择多份文件')
    if (fileList.length > MOST) return void popups.message.warning('最多同时阅读10份文件')
    try {
      const chatId = await createReaderSession({ createParams: {}, fileList, question: '' })
      // The new session exists from here on, so the list is fetched again even if opening the
      // reader fails.
      reload()
      await openReading(chatId)
    } catch (error) {
      tellFailure(error, texts.openFailed)
    }
  }
  const remove = async (): Promise<void> => {
    try {
      await deleteReaderChatList(chosen.map(({ chatId }) => chatId))
      // Reached only after the deletion succeeded; a failure leaves isDeleting and the ticks as
      // they are.
      setDeleting(false)
      reload()
    } catch (error) {
      console.warn('删除失败:', error)
      tellFailure(error, texts.removeFailed)
    }
  }
  return (
    <Section
      title={texts.history}
      action={
        chosen.length > 0 && (
          <span className={css.together}>
            <Button size="small" onClick={() => void readTogether()}>
              多篇阅读
            </Button>
            <Button size="small" danger onClick={() => setDeleting(true)}>
              删除历史
            </Button>
          </span>
        )
      }
    >
      <Checkbox
        className={css.all}
        checked={chosen.length === records.length}
        indeterminate={chosen.length > 0 && chosen.length < records.length}
        onChange={({ target }) => setTicked(new Set(target.checked ? records.map(({ chatId }) => chatId) : []))}
      >
        全选
      </Checkbox>
      <RowList label={texts.history}>
        {records.map((one) => (
          <ReadingRow
            key={one.chatId}
            record={one}
            selected={ticked.has(one.chatId)}
            before={
              <Checkbox
                aria-label={`选择${readingName(one)}`}
                checked={ticked.has(one.chatId)}
                onChange={() => setTicked(toggled(ticked, one.chatId))}
              />
            }
          />
        ))}
      </RowList>
      <DeleteConfirmModal
        visible={isDeleting}
        content="确认删除这些阅读历史吗？"
        setVisible={setDeleting}
        onAgree={remove}
      />
    </Section>
  )
}
