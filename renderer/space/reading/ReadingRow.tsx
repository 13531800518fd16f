/*
 * Turns one reading record into a list row that opens the reading again, with the icon taken from
 * its first document and the details joined at the end.
 */
import type { ReactNode } from 'react'
import type { ReadingRecord } from '../../../shared/service/space'
import { fileIcon } from '../../shell/ui/things/fileIcon'
import { Row } from '../../shell/ui/rows/Row'
import { extensionOf } from '../../shell/utilities/fileKinds'
import { openReading } from './openReader'
import { formatReaderDate, formatReaderFileSize, readingName } from './readerTexts'

interface ReadingRowProps {
  record: ReadingRecord
  /**
   * This, actions and selected go on to Row as they are; the props set after the spread can't be
   * overridden by them.
   */
  before?: ReactNode
  actions?: ReactNode
  selected?: boolean
}

/** An earlier reading, to be opened again. */
export function ReadingRow({ record, ...row }: ReadingRowProps) {
  // The number of documents is shown only from two on: three give "共3篇 · 12.50KB · 今天09:05", a
  // single one starts with the size.
  const { chatId, fileNames, fileIds, size, updateTime } = record
  const name = readingName(record)
  return (
    <Row
      {...row}
      icon={<img src={fileIcon(extensionOf(fileNames[0] ?? ''))} alt="" />}
      title={<span title={name}>{name}</span>}
      end={[fileIds.length > 1 && `共${fileIds.length}篇`, formatReaderFileSize(size), formatReaderDate(updateTime)]
        .filter(Boolean)
        .join(' · ')}
      onOpen={() => void openReading(chatId)}
    />
  )
}
