/*
 * Draws one download as a row, with one component for those under way and one for those that
 * ended. Percentages, sizes and outcomes are worked out from the record by downloadRules, so the
 * rows hold no state and change only with their record. Clicks go to downloadActions, and the new
 * state comes back as a new record from the lists.
 */
import type { DownloadRecord } from '../../shared/channels/downloads'
import { fileIcon } from '../shell/ui/things/fileIcon'
import { IconButton } from '../shell/ui/marks/IconButton'
import { ProgressBar } from '../shell/ui/marks/ProgressBar'
import { Row } from '../shell/ui/rows/Row'
import { control, deleteRecord, openFolder } from './downloadActions'
import css from './DownloadRow.module.css'
import { sizeInWords } from '../shell/utilities/fileSize'
import { formatRemainingTime, hasFile, outcomeOf, percentOf, sizeText } from './downloadRules'

interface DownloadRowProps {
  record: DownloadRecord
  /** In the small panel. */
  compact?: boolean
}

/**
 * Takes what follows the last dot, in lower case: 'notes.tar.GZ' asks for the icon of 'gz'. A name
 * without such an ending asks for that of ''.
 */
const FileIcon = ({ filename }: DownloadRecord) => (
  <img src={fileIcon(/\.(\w+)$/.exec(filename)?.[1]?.toLowerCase() ?? '')} alt="" />
)

export function ActiveDownloadRow({ record, compact = false }: DownloadRowProps) {
  // Rounded, so 996 of 1000 bytes already count as 100 and the compact row drops its bar. With an
  // unknown total it is 0 and the bar stays, empty.
  const percent = percentOf(record)
  // Picks between the buttons to resume and to pause. For the style sheet false becomes undefined
  // below, which leaves the data-paused attribute out altogether.
  const isPaused = record.state === 'paused'
  return (
    <Row
      icon={<FileIcon {...record} />}
      title={<span title={record.filename}>{record.filename}</span>}
      note={
        <span className={css.progress} data-paused={isPaused || undefined}>
          <span>
            {sizeText(record)}，{formatRemainingTime(record)}
            {!compact && <span className={css.percent}>{percent}%</span>}
          </span>
          {(percent < 100 || !compact) && <ProgressBar label={record.filename} progress={percent / 100} />}
        </span>
      }
      actions={
        <>
          {isPaused ? (
            <IconButton icon="play" label="继续下载" onClick={() => void control('resume', record, compact)} />
          ) : (
            <IconButton icon="pause" label="暂停下载" onClick={() => void control('pause', record, compact)} />
          )}
          <IconButton icon="close" label="取消下载" onClick={() => void control('cancel', record, compact)} />
        </>
      }
    />
  )
}

export function FinishedDownloadRow({ record, compact = false }: DownloadRowProps) {
  const { kind, text } = outcomeOf(record)
  // In the panel these two kinds lose their size, which makes room for the outcome.
  const isGone = kind === 'removed' || kind === 'missing'
  // '已取消' alone would read the same for 'removed' and 'cancelled', so the panel spells out that
  // the file is gone too. The full page keeps the short text.
  const outcome = compact && kind === 'removed' ? '已取消，文件已删除' : text
  return (
    <Row
      icon={<FileIcon {...record} />}
      title={
        <span className={css.name} data-kind={kind} title={record.filename}>
          {record.filename}
        </span>
      }
      note={
        <>
          {!(compact && isGone) && `${sizeInWords(record.totalBytes || record.receivedBytes)}，`}
          <span className={css.outcome} data-kind={kind}>
            {outcome}
          </span>
        </>
      }
      actions={
        <>
          {hasFile(record) && <IconButton icon="space" label="打开文件夹" onClick={() => void openFolder(record)} />}
          {!compact && <IconButton icon="trash" label="删除记录" onClick={() => void deleteRecord(record)} />}
        </>
      }
    />
  )
}
