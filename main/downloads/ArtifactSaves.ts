import type { DownloadItem, WebContents } from 'electron'
import type { ArtifactSaveResult } from '../../shared/channels/downloads'
import type { PageRequest } from '../pages'
import { artifactKind, readArtifactAddress } from './artifactRules'
import { cleanFileName } from './fileNames'

/** In milliseconds: so long a file may take without a byte of it. */
const TIME_LIMIT = 300_000

type Status = ArtifactSaveResult['status']

export interface PendingArtifactSave {
  path: string
  name: string
  finish: (result: ArtifactSaveResult) => void
  /** Bytes have come: it may take as long again. */
  wait?: () => void
  item?: DownloadItem
}

interface Surroundings {
  mayAsk: (request: PageRequest) => boolean
  /** Answers undefined when the user changed their mind. */
  askPath: (name: string) => Promise<string | undefined>
  trackResult: (kind: ReturnType<typeof artifactKind>) => (result: Status) => void
  /** The local service lies where no file may come from otherwise. */
  ownOrigin?: string
}

/** Saves files of tasks where the user wants them. The page that asked waits until the file is there. */
export class ArtifactSaves {
  /** By page and address. */
  private readonly artifactDownloads = new Map<string, PendingArtifactSave>()

  constructor(private readonly surroundings: Surroundings) {}

  async save(request: PageRequest, artifact: unknown): Promise<ArtifactSaveResult> {
    const { mayAsk, askPath, trackResult, ownOrigin } = this.surroundings
    const { url, name: wanted } = (artifact ?? {}) as { url?: unknown; name?: unknown }
    if (!mayAsk(request) || typeof url !== 'string' || typeof wanted !== 'string')
      throw new Error('artifact_access_denied')
    const address = readArtifactAddress(url, ownOrigin)
    if (!address) throw new Error('artifact_url_invalid')
    const name = cleanFileName(wanted)
    if (!name) throw new Error('artifact_name_invalid')

    const track = trackResult(artifactKind(name))
    const end = (status: Status): ArtifactSaveResult => {
      track(status)
      return { status }
    }
    const path = await askPath(name)
    if (!path) return end('cancelled')
    // the page may have moved on while the user chose
    if (!mayAsk(request)) return end('failed')
    const key = keyOf(request.sender, address)
    if (this.artifactDownloads.has(key)) {
      track('failed')
      throw new Error('artifact_download_in_progress')
    }
    const result = await this.download(request.sender, address, key, { path, name })
    track(result.status)
    return result
  }

  private download(
    page: WebContents,
    address: string,
    key: string,
    place: Pick<PendingArtifactSave, 'path' | 'name'>,
  ): Promise<ArtifactSaveResult> {
    return new Promise((resolve) => {
      const finish = (result: ArtifactSaveResult): void => {
        clearTimeout(limit)
        this.artifactDownloads.delete(key)
        resolve(result)
      }
      const pending: PendingArtifactSave = { ...place, finish, wait: () => void limit.refresh() }
      const limit = setTimeout(() => {
        if (pending.item?.isPaused()) return void limit.refresh()
        finish({ status: 'failed' })
        pending.item?.cancel()
      }, TIME_LIMIT).unref()
      this.artifactDownloads.set(key, pending)
      try {
        page.downloadURL(address)
      } catch {
        finish({ status: 'failed' })
      }
    })
  }

  /** For each download that begins: what was asked for here, if it was. Whoever takes it must finish it. */
  take(item: DownloadItem, page: WebContents | null): PendingArtifactSave | undefined {
    if (!page) return undefined
    const pending = [item.getURL(), ...item.getURLChain()]
      .map((address) => this.artifactDownloads.get(keyOf(page, address)))
      .find((save) => save && !save.item)
    if (pending) {
      pending.item = item
      item.on('updated', () => pending.wait?.())
    }
    return pending
  }
}

const keyOf = (page: WebContents, address: string): string => `${page.id}:${address}`
