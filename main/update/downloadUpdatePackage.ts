import { rmSync } from 'node:fs'
import { join } from 'node:path'
import { type DownloadItem, type Event, session } from 'electron'
import { cleanFileName } from '../downloads/fileNames'
import { logger } from '../log/logger'
import { replaceFile } from '../store/replaceFile'

/** In milliseconds. A server that can't be reached may never be told of. */
const PATIENCE = 60_000

interface PackageDownload {
  sourceUrl: string
  /** The folder. */
  savePath: string
  /** Asked about every address that the request was sent on to. */
  isTrusted: (address: string) => boolean
  signal: AbortSignal
}

/** Resolves the path of the file. It has a storage of its own, so that it isn't listed among the user's downloads. */
export function downloadUpdatePackage(
  { sourceUrl, savePath, isTrusted, signal }: PackageDownload,
  onProgress: (percent: number) => void,
): Promise<string> {
  const partition = session.fromPartition('update-download')
  const { href } = new URL(sourceUrl)
  return new Promise((resolve, reject) => {
    const begin = (event: Event, item: DownloadItem): void => {
      const [first, ...others] = item.getURLChain()
      if (first !== href) return
      partition.off('will-download', begin)
      clearTimeout(limit)
      const stranger = others.find((address) => !isTrusted(address))
      if (stranger) logger.warn(`[Security] The update package was sent on to an untrusted URL: ${stranger}`)
      if (stranger || signal.aborted) {
        event.preventDefault()
        reject(signal.aborted ? signal.reason : new Error('redirected'))
        return
      }
      const path = join(savePath, cleanFileName(item.getFilename()) ?? 'update')
      const part = `${path}.part`
      item.setSavePath(part)
      signal.addEventListener('abort', () => item.cancel(), { once: true })
      item.on('updated', (_event, state) => {
        if (state === 'interrupted') return item.cancel() // it would wait for somebody to take it up
        const total = item.getTotalBytes()
        if (!item.isPaused()) onProgress(total > 0 ? (item.getReceivedBytes() / total) * 100 : 0)
      })
      item.once('done', (_event, state) => {
        try {
          if (state !== 'completed') throw new Error(state)
          replaceFile(part, path) // nobody shall start half an installer by hand
          resolve(path)
        } catch (error) {
          rmSync(part, { force: true })
          reject(error as Error)
        }
      })
    }
    const limit = setTimeout(() => {
      partition.off('will-download', begin)
      reject(new Error('no answer'))
    }, PATIENCE)
    partition.on('will-download', begin)
    partition.downloadURL(sourceUrl)
  })
}
