/*
 * Loads the record of earlier readings, filters it by file name and lets single entries be
 * deleted. The search works on what is loaded and asks the service nothing, whereas a deletion is
 * followed by a new load instead of a change to the list at hand.
 */
import { useState } from 'react'
import type { ReadingRecord } from '../../../shared/service/space'
import { tellFailure } from '../../shell/tellFailure'
import { IconButton } from '../../shell/ui/marks/IconButton'
import { LoadingRows } from '../../shell/ui/page/LoadingRows'
import { RowList } from '../../shell/ui/rows/Row'
import { SearchField } from '../../shell/ui/page/SearchField'
import { Section } from '../../shell/ui/page/Section'
import { StateNotice } from '../../shell/ui/page/StateNotice'
import { useLoaded } from '../../shell/useLoaded'
import { readingName } from './readerTexts'
import { deleteReaderChatList, getReaderChatList } from './readingApi'
import { ReadingRow } from './ReadingRow'
import { readingTexts as texts } from './texts'

/** What was read, to be searched. */
export function ReadingHistory() {
  const { value: readings, isFailed, retry: load } = useLoaded(getReaderChatList)
  const [search, setSearch] = useState('')

  const remove = async ({ chatId }: ReadingRecord): Promise<void> => {
    try {
      await deleteReaderChatList([chatId])
      // Reached only if the service has deleted the record; a failure leaves the list alone and is
      // told to the user.
      load()
    } catch (error) {
      tellFailure(error, texts.removeFailed)
    }
  }
  // Readings that are there win over a failure, so the notice takes the page only when there is
  // nothing to show.
  if (isFailed && !readings)
    return <StateNotice kind="failed" title={texts.failed} action={{ label: texts.retry, onClick: load }} />
  if (!readings) return <LoadingRows />

  // One matching name is enough for a reading with several files. Upper and lower case count as
  // different, and an empty search fits every name.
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
        {found.map((one) => (
          <ReadingRow
            key={one.chatId}
            record={one}
            actions={
              <IconButton
                icon="trash"
                label={`${texts.remove}: ${readingName(one)}`}
                onClick={() => void remove(one)}
              />
            }
          />
        ))}
      </RowList>
    </Section>
  )
}
