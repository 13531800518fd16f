import type { WebContents } from '../contents/webContents'

/** Does something for each page as long as it is seen: `start` answers how to stop. */
export class Following {
  private readonly stops = new Map<WebContents, () => void>()

  constructor(private readonly start: (contents: WebContents) => () => void) {}

  /** Exactly these pages from now on. */
  set(pages: WebContents[]): void {
    for (const [contents, stop] of this.stops)
      if (!pages.includes(contents)) {
        stop()
        this.stops.delete(contents)
      }
    for (const contents of pages) if (!this.stops.has(contents)) this.stops.set(contents, this.start(contents))
  }
}

/**
 * Several viewers may show a page, and Chromium has one switch for all of them: it stays on until the last has gone. Answers
 * a function that uses it for a page, which answers how to let go of it.
 */
export function sharedSwitch(
  turn: (contents: WebContents, enabled: boolean) => void,
): (contents: WebContents) => () => void {
  const users = new WeakMap<WebContents, number>()
  const count = (contents: WebContents, change: number): number => {
    const number = (users.get(contents) ?? 0) + change
    users.set(contents, number)
    return number
  }
  return (contents) => {
    if (count(contents, 1) === 1) turn(contents, true)
    // what a page is told while it has no process is lost
    const stopListening = contents.listenToPage({
      'Inspector.targetReloadedAfterCrash': () => turn(contents, true),
    })
    return () => {
      stopListening()
      if (count(contents, -1) === 0 && !contents.isDestroyed()) turn(contents, false)
    }
  }
}
