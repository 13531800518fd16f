import { useCallback, useEffect, useState } from 'react'
import type { ReadingRecord } from '../../../shared/service/space'
import { tellFailure } from '../../shell/tellFailure'
import { fileIcon } from '../../shell/ui/fileIcon'
import { IconButton } from '../../shell/ui/IconButton'
import { LoadingRows } from '../../shell/ui/LoadingRows'
import { Row, RowList } from '../../shell/ui/Row'
import { SearchField } from '../../shell/ui/SearchField'
import { Section } from '../../shell/ui/Section'
import { StateNotice } from '../../shell/ui/StateNotice'
import { openReading } from './openReader'
import { formatReaderDate, formatReaderFileSize } from './readerTexts'
import { deleteReaderChatList, getReaderChatList } from './readingApi'
import { readingTexts as texts } from './texts'

export function ReadingHistory() {
  const [readings, setReadings] = useState<ReadingRecord[] | 'loading' | 'failed'>('loading')
  const [search, setSearch] = useState('')
  const load = useCallback((): void => {
    getReaderChatList().then(setReadings, () => setReadings('failed'))
  }, [])
  useEffect(load, [load])

  const remove = async ({ chatId }: ReadingRecord): Promise<void> => {
    try {
      await deleteReaderChatList([chatId])
      setReadings((all) => (Array.isArray(all) ? all.filter((one) => one.chatId !== chatId) : all))
    } catch (error) {
      tellFailure(error, texts.removeFailed)
    }
  }
  if (readings === 'loading') return <LoadingRows />
  if (readings === 'failed')
    return <StateNotice kind="failed" title={texts.failed} action={{ label: texts.retry, onClick: load }} />

  const found = readings.filter(({ fileNames }) => fileNames.some((name) => name.includes(search.trim())))
  return (
    <Section
      title={texts.history}
      action={readings.length > 0 && <SearchField label={texts.search} value={search} onChange={setSearch} />}
    >
      {found.length === 0 && (
        <StateNotice kind="empty" title={readings.length > 0 ? texts.nothingFound : texts.nothing} />
      )}
      <RowList label={texts.history}>
        {found.map((one) => {
          const name = one.fileNames.join('、')
          return (
            <Row
              key={one.chatId}
              icon={<img src={fileIcon('pdf')} alt="" />}
              title={<span title={name}>{name}</span>}
              end={`${formatReaderFileSize(one.size)} · ${formatReaderDate(one.updateTime)}`}
              actions={<IconButton icon="trash" label={`${texts.remove}: ${name}`} onClick={() => void remove(one)} />}
              onOpen={() => void openReading(one.chatId)}
            />
          )
        })}
      </RowList>
    </Section>
  )
}
