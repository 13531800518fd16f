import type { BrowserCommand } from 'vitest/node'

/** Pages that are tested side by side have one clipboard: each waits until the one before has done with it. */
let last = Promise.resolve()
let release = (): void => {}

const takeClipboard: BrowserCommand<[]> = () => {
  const turn = last
  last = new Promise((resolve) => void turn.then(() => (release = resolve)))
  return turn
}

const returnClipboard: BrowserCommand<[]> = () => release()

export const clipboardCommands = { takeClipboard, returnClipboard }

declare module 'vitest/browser' {
  interface BrowserCommands {
    takeClipboard: () => Promise<void>
    returnClipboard: () => Promise<void>
  }
}
