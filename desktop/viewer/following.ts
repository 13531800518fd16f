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
