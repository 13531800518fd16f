import { existsSync, rmSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import type { DownloadItem } from 'electron'
import type { DownloadRecord, DownloadResult } from '../../shared/channels/downloads'
import { logger } from '../log/logger'
import { replaceFile } from '../store/replaceFile'
import type { PendingArtifactSave } from './ArtifactSaves'
import type { DownloadHistory } from './DownloadHistory'
import { cleanFileName } from './fileNames'
import { freePath } from './freePath'

/** A folder of the network may never answer. */
const DELETE_LIMIT = 5_000

interface Download {
  record: DownloadRecord
  item: DownloadItem
  /** Beside its place, which it takes when it is whole: until then a file that it replaces is there. */
  part: string
  /** Where the user wants the file of a task. */
  save?: PendingArtifactSave
  /** The user's answer, when the site needs one for this file. */
  consent?: Promise<boolean>
  isUnwanted?: boolean
}

interface Surroundings {
  folder: () => string
  history: DownloadHistory
  onChanged: (record: DownloadRecord) => void
}

/** Gives every download its place and a record, from its beginning to its end. */
export class DownloadWindowManager {
  /** Those under way, in the order in which they came. Each holds its path. */
  private readonly downloads = new Map<string, Download>()

  constructor(private readonly surroundings: Surroundings) {
    for (const part of surroundings.history.takeRest()) void removeRest(part)
  }

  track(item: DownloadItem, save?: PendingArtifactSave, consent?: Promise<boolean>): void {
    const wanted = save?.path ?? join(this.surroundings.folder(), cleanFileName(item.getFilename()) ?? 'download')
    const exists = save ? () => false : existsSync
    const savePath = freePath(wanted, (path) => this.isHeld(path), exists)
    const record: DownloadRecord = {
      id: `${Date.now()}_${Math.random().toString(36).slice(2, 11)}`,
      filename: save?.name ?? basename(savePath),
      url: item.getURL(),
      savePath,
      startTime: Date.now(),
      totalBytes: item.getTotalBytes() || 0,
      receivedBytes: 0,
      state: 'progressing',
      mime: item.getMimeType(),
    }
    const part = freePath(`${savePath}.part`, (path) => this.isHeld(path))
    const download: Download = { record, item, part, save, consent }
    this.downloads.set(record.id, download)
    this.noteRunning()
    item.setSavePath(part)
    item.on('updated', (_event, state) => this.handleUpdated(download, state))
    item.once('done', (_event, state) => void this.end(download, state))
    this.surroundings.onChanged(record)
    if (consent) void holdUntil(consent, download)
  }

  getDownloads(): DownloadRecord[] {
    return [...this.downloads.values()].map(({ record }) => record)
  }

  /** Where something of it lies on the disk. */
  placeOf(id: string): string | undefined {
    return this.downloads.get(id)?.part ?? this.find(id)?.savePath
  }

  find(id: string): DownloadRecord | undefined {
    return this.downloads.get(id)?.record ?? this.surroundings.history.list().find((record) => record.id === id)
  }

  pauseDownload(id: string): DownloadResult {
    const download = this.downloads.get(id)
    if (!download) return { success: false, message: '未找到下载项' }
    const { record, item } = download
    const state = record.state === 'progressing' ? item.getState() : record.state
    if (state !== 'progressing') return { success: false, message: `下载状态不允许暂停: ${state}` }
    try {
      item.pause()
    } catch (error) {
      logger.error('[下载] 暂停失败:', error)
      return { success: false, message: '暂停操作失败，可能服务器不支持断点续传' }
    }
    record.state = 'paused'
    record.pausedTime = Date.now()
    this.surroundings.onChanged(record)
    return { success: true }
  }

  resumeDownload(id: string): DownloadResult {
    const download = this.downloads.get(id)
    if (!download) return { success: false, message: '未找到下载项' }
    const { record, item } = download
    if (record.state !== 'paused') return { success: false, message: `下载状态不允许继续: ${record.state}` }
    try {
      item.resume()
    } catch (error) {
      logger.error('[下载] 继续失败:', error)
      return { success: false, message: '继续操作失败，请重新下载' }
    }
    record.state = 'progressing'
    // the time of a pause counts for nothing
    record.startTime += Date.now() - (record.pausedTime ?? Date.now())
    delete record.pausedTime
    this.surroundings.onChanged(record)
    return { success: true }
  }

  cancelDownload(id: string): DownloadResult {
    logger.info(`开始取消下载，ID: ${id}`)
    const download = this.downloads.get(id)
    if (!download) return { success: false, message: '未找到下载项' }
    download.isUnwanted = true
    download.item.cancel()
    return { success: true }
  }

  /** What runs ends, and stands in the history as broken off. */
  dispose(): void {
    for (const { record, item, part } of this.downloads.values()) {
      record.finishTime = Date.now()
      record.state = 'interrupted'
      this.surroundings.history.add(record)
      item.cancel()
      rmSync(part, { force: true })
    }
    this.downloads.clear()
    this.noteRunning()
  }

  private noteRunning(): void {
    const running = [...this.downloads.values()]
    this.surroundings.history.noteRunning(running.map(({ record, part }) => ({ ...record, part })))
  }

  private isHeld(path: string, asker?: Download): boolean {
    // most disks take names that differ in their capitals for the same
    const name = path.toLowerCase()
    return [...this.downloads.values()].some(
      (download) =>
        download !== asker && [download.record.savePath, download.part].some((held) => held.toLowerCase() === name),
    )
  }

  private handleUpdated(download: Download, state: 'progressing' | 'interrupted'): void {
    const { record, item } = download
    if (!this.downloads.has(record.id)) return
    if (state === 'interrupted') {
      void this.end(download, state)
      item.cancel() // it would wait for somebody to take it up
      return
    }
    record.receivedBytes = item.getReceivedBytes()
    record.totalBytes = item.getTotalBytes() || record.totalBytes
    this.surroundings.onChanged(record)
  }

  private async end(download: Download, itemState: 'completed' | 'cancelled' | 'interrupted'): Promise<void> {
    const { record, item, part, save, consent } = download
    if (record.finishTime) return
    record.finishTime = Date.now()
    record.receivedBytes = item.getReceivedBytes()
    const size = record.receivedBytes || item.getTotalBytes()
    let state = itemState
    // no pause holds back a small file: it is whole before the user has answered
    if (consent && state === 'completed') {
      if (!(await consent) || download.isUnwanted) state = 'cancelled'
      if (!this.downloads.has(record.id)) return
    }
    const isThere = state === 'completed' && this.takePlace(download)
    // a server needn't tell the size
    if (isThere) record.totalBytes = size
    save?.finish({ status: isThere ? 'success' : 'failed', downloadId: record.id })
    const isClean = isThere || (await removeRest(part))
    if (state === 'cancelled' && download.isUnwanted) {
      record.isUserCancelled = true
      record.fileDeleted = isClean && !existsSync(record.savePath)
    }
    record.state = state === 'completed' && !isThere ? 'interrupted' : state
    this.downloads.delete(record.id)
    this.surroundings.history.add(record)
    this.noteRunning()
    this.surroundings.onChanged(record)
  }

  /** Gives the whole file its name; answers whether that went well. */
  private takePlace(download: Download): boolean {
    const { record, part, save } = download
    // somebody may have put another file there meanwhile
    const free = freePath(record.savePath, (path) => this.isHeld(path, download))
    // on Windows a file that is open can't be replaced
    for (const path of save ? [record.savePath, free] : [free])
      try {
        replaceFile(part, path)
        if (path !== record.savePath) Object.assign(record, { savePath: path, filename: basename(path) })
        return true
      } catch (error) {
        logger.warn(`[下载] 未能保存为 ${path}:`, error)
      }
    return false
  }
}

async function holdUntil(consent: Promise<boolean>, { record, item }: Download): Promise<void> {
  item.pause()
  const isWanted = await consent
  if (record.finishTime) return
  if (isWanted) item.resume()
  else item.cancel()
}

async function removeRest(path: string): Promise<boolean> {
  try {
    const limit = wait(DELETE_LIMIT, undefined, { ref: false }).then(() => {
      throw new Error('文件删除超时')
    })
    await Promise.race([rm(path, { force: true }), limit])
    return true
  } catch (error) {
    logger.error('[下载] 未能删除已取消的文件:', error)
    return false
  }
}
