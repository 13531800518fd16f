/*
 * Holds the rules for downloads as pure functions, apart from React and the host. One group turns
 * a record into texts and an outcome for the rows; the other keeps the two lists. isActive decides
 * to which list a record belongs, and applyRecord relies on it to move a download over when it
 * ends. Inputs are never changed: new arrays are returned, which lets React notice the difference.
 */
import type { DownloadRecord } from '../../shared/channels/downloads'
import { sizeInWords } from '../shell/utilities/fileSize'

/**
 * A paused download still counts as active; any other state belongs to the history.
 */
export const isActive = ({ state }: DownloadRecord): boolean => state === 'progressing' || state === 'paused'

/** From 0 to 100. */
export const percentOf = ({ receivedBytes, totalBytes }: DownloadRecord): number =>
  totalBytes > 0 ? Math.round((receivedBytes / totalBytes) * 100) : 0

export function sizeText(record: DownloadRecord): string {
  const { state, receivedBytes, totalBytes } = record
  // One size is enough once the download has stopped or reads 100%. A total of 0 means unknown,
  // and the received bytes then stand in: 1536 of 0 reads '1.5 KB'.
  if (state !== 'progressing' || percentOf(record) >= 100) return sizeInWords(totalBytes || receivedBytes)
  // not every server tells how much will come
  if (receivedBytes > 0 && totalBytes === 0) return sizeInWords(receivedBytes)
  return `${sizeInWords(receivedBytes)}/${sizeInWords(totalBytes)}`
}

export function formatRemainingTime(record: DownloadRecord, now = Date.now()): string {
  const { state, startTime, receivedBytes, totalBytes } = record
  if (state === 'paused') return '已暂停'
  if (state !== 'progressing') return ''
  // The average in bytes per second since the start, not the speed of the moment.
  const rate = receivedBytes / ((now - startTime) / 1000)
  // No time elapsed gives Infinity, or NaN if nothing came either, and a start in the future gives
  // a negative rate; none of them passes this test.
  if (!totalBytes || !(rate > 0 && rate < Infinity)) return '剩余 计算中...'
  // More bytes than announced count as nothing left, not as negative time.
  const seconds = Math.max(0, totalBytes - receivedBytes) / rate
  if (seconds < 60) return `剩余 ${Math.ceil(seconds)} 秒`
  if (seconds < 3600) return `剩余 ${Math.ceil(seconds / 60)} 分钟`
  return `剩余 ${Math.floor(seconds / 3600)}小时${Math.ceil((seconds % 3600) / 60)}分钟`
}

/** What became of a download, in a word and for its colours. */
export function outcomeOf({ state, isUserCancelled, fileDeleted }: DownloadRecord) {
  // Deletion is asked about before the state: a completed download whose file is gone is
  // 'missing', not 'completed', and so hasFile denies it.
  if (isUserCancelled && fileDeleted) return { kind: 'removed', text: '已取消' } as const
  if (fileDeleted) return { kind: 'missing', text: '文件已删除' } as const
  if (state === 'completed') return { kind: 'completed', text: '已完成' } as const
  if (state === 'cancelled') return { kind: 'cancelled', text: '已取消' } as const
  if (state === 'interrupted') return { kind: 'interrupted', text: '已中断' } as const
  return { kind: 'unknown', text: '未知状态' } as const
}

export const hasFile = (record: DownloadRecord): boolean => outcomeOf(record).kind === 'completed'

export interface Downloads {
  /** In the order in which they came. */
  active: DownloadRecord[]
  /** The newest first. */
  history: DownloadRecord[]
}

/** The lists after the host's news of one download. */
export function applyRecord({ active, history }: Downloads, record: DownloadRecord): Downloads {
  const isSame = ({ id }: DownloadRecord): boolean => id === record.id
  // The record leaves the active list and goes to the top of the history; taking out its older
  // entry first means that repeated news doesn't double it.
  if (!isActive(record))
    return {
      active: active.filter((one) => !isSame(one)),
      history: [record, ...history.filter((one) => !isSame(one))],
    }
  // A known download is replaced where it stands, so rows don't jump with each piece of progress;
  // a new one goes to the end.
  const isKnown = active.some(isSame)
  return { active: isKnown ? active.map((one) => (isSame(one) ? record : one)) : [...active, record], history }
}

/** By the local day on which they began, in the order of the list. */
export function groupByDay(records: readonly DownloadRecord[], now = new Date()): [string, DownloadRecord[]][] {
  const today = now.toLocaleDateString()
  const groups = new Map<string, DownloadRecord[]>()
  for (const record of records) {
    const day = new Date(record.startTime).toLocaleDateString()
    const name = day === today ? '今天' : day
    // A Map keeps the order in which its keys were first set, so days follow the list, and a later
    // record joins its day even if others lie between.
    groups.set(name, [...(groups.get(name) ?? []), record])
  }
  return [...groups]
}
