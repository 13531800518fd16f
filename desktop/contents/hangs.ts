import { setTimeout as wait } from 'node:timers/promises'
import { shellEvent } from '../shellObject'
import type { WebContents } from './webContents'

/** In milliseconds. */
const INTERVAL = 3_000
const PATIENCE = 8_000
/** In milliseconds. No script runs in a page that can't be paused by then. */
const SCRIPT_LIMIT = 5_000
/** A script that stands still within this time was the one that ran; a later one is innocent. */
const PAUSE_LIMIT = 1_000

/** Asks each page now and then for a sign of life, and tells the host which one gives none. */
export class Hangs {
  isHanging = false
  /** A box of the page waits for the user, and so does the page. */
  private boxes = 0
  private ending: Promise<boolean> | undefined

  constructor(private readonly contents: WebContents) {
    contents.listenToPage({
      'Page.javascriptDialogOpening': () => this.boxes++,
      'Page.javascriptDialogClosed': () => this.boxes--,
    })
    void contents.page.ready.then(
      () => this.watch(),
      () => {}, // it never came about
    )
  }

  private async watch(): Promise<void> {
    const { contents } = this
    while (!contents.isDestroyed()) {
      await new Promise((resolve) => setTimeout(resolve, INTERVAL).unref())
      if (contents.isDestroyed() || contents.state.crashed || this.boxes > 0) continue
      const timer = setTimeout(() => this.tell(true), PATIENCE).unref()
      // a page that goes away needs no answer
      await contents.page.sendNow('Runtime.evaluate', { expression: '0' }).catch(() => {})
      clearTimeout(timer)
      // a script that stands still lets the question through, and takes along in its end what the host sends now
      await this.ending?.catch(() => {})
      if (this.isHanging) this.tell(false)
    }
  }

  private tell(isHanging: boolean): void {
    if (this.contents.isDestroyed() || this.boxes > 0) return
    this.isHanging = isHanging
    this.contents.emit(isHanging ? 'unresponsive' : 'responsive', shellEvent())
  }

  /**
   * Ends the script that keeps the page from answering. The real shell gives frames of others a process of their own, which
   * ends alone; here they share the page's: answers whether it was such a frame, so that the page can go on.
   */
  endScript(): Promise<boolean> {
    return (this.ending = this.end())
  }

  private async end(): Promise<boolean> {
    const { page } = this.contents
    const paused = new Promise<string>((resolve) => {
      const stop = this.contents.listenToPage({
        'Debugger.paused': ({ callFrames: [place] }) => {
          stop()
          resolve(place?.callFrameId ?? '')
        },
      })
    })
    const begin = performance.now()
    const pausing = page.sendNow('Debugger.pause').then(() => paused)
    const callFrameId = await Promise.race([pausing, wait(SCRIPT_LIMIT, undefined)])
    // it is drawing, and hears of nothing
    if (callFrameId === undefined) return false
    if (performance.now() - begin > PAUSE_LIMIT) {
      await page.sendNow('Debugger.resume')
      return true
    }
    const { result } = await page.sendNow('Debugger.evaluateOnCallFrame', {
      callFrameId,
      expression: 'window !== window.top',
      returnByValue: true,
    })
    // answered only when the script is over
    const ended = page.sendNow('Runtime.terminateExecution')
    await page.sendNow('Debugger.resume')
    await ended
    return result.value === true
  }
}
