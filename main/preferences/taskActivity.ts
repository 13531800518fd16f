import { app, powerMonitor, powerSaveBlocker, webContents, type WebContents } from 'electron'
import type { DesktopPreferences } from '../../shared/channels/preferences'
import { whenDocumentEnds } from '../whenDocumentEnds'
import { chooseBlocking, type PowerSaveBlocking } from './preferenceRules'

/** Keeps the computer, and the pages that run a task, going as the preferences ask. */
export class TaskActivity {
  /** Ids of the pages that report a running task. */
  private readonly running = new Set<number>()
  /** The throttling that a page had before it was turned off here. */
  private readonly ownThrottling = new Map<number, boolean>()
  private screenLocked = false
  private blocking: { kind: PowerSaveBlocking; handle: number } | undefined

  constructor(private readonly getPreferences: () => DesktopPreferences) {
    powerMonitor.on('lock-screen', () => this.setLocked(true))
    powerMonitor.on('unlock-screen', () => this.setLocked(false))
    app.on('will-quit', () => {
      this.running.clear()
      this.update()
    })
  }

  get isAnyRunning(): boolean {
    return this.running.size > 0
  }

  report(page: WebContents, isRunning: boolean): void {
    if (isRunning) this.running.add(page.id)
    else this.running.delete(page.id)
    this.update()
  }

  /** A page's task ends with its document. */
  follow(page: WebContents): void {
    const { id } = page // it can't be read once the page is gone
    whenDocumentEnds(page, () => {
      if (this.running.delete(id)) this.update()
    })
  }

  /** To be called after every change of what it depends on. */
  update(): void {
    const preferences = this.getPreferences()
    const mustRun = preferences.keepAwake || preferences.runWhileLocked
    for (const id of new Set([...this.running, ...this.ownThrottling.keys()])) {
      this.setThrottling(id, mustRun && this.running.has(id))
    }
    const wanted = chooseBlocking(this.isAnyRunning, this.screenLocked, preferences)
    if (wanted === this.blocking?.kind) return
    if (this.blocking) powerSaveBlocker.stop(this.blocking.handle)
    this.blocking = wanted && { kind: wanted, handle: powerSaveBlocker.start(wanted) }
  }

  private setThrottling(pageId: number, mustRun: boolean): void {
    const page = webContents.fromId(pageId)
    const own = this.ownThrottling.get(pageId)
    if (!page || page.isDestroyed()) {
      this.ownThrottling.delete(pageId)
    } else if (mustRun) {
      if (own === undefined) this.ownThrottling.set(pageId, page.getBackgroundThrottling())
      page.setBackgroundThrottling(false)
    } else if (own !== undefined) {
      page.setBackgroundThrottling(own)
      this.ownThrottling.delete(pageId)
    }
  }

  private setLocked(locked: boolean): void {
    this.screenLocked = locked
    this.update()
  }
}
