/*
 * Checks that a file counts as wanted by the user only for the address given to `loadForUser`, for
 * one file, and until the page navigates.
 */
import { EventEmitter } from 'node:events'
import type { WebContents } from 'electron'
import { expect, test } from 'vitest'
import { isForUser, loadForUser } from './hostLoads'

const address = 'https://files.test/a.zip'

test.each([
  ['the file that the user wants', [], `${address}#page=2`, [true, false]],
  ['another one', [], 'https://files.test/b.zip', [false, false]],
  ['what a page begins that leads on before it is complete', ['did-navigate'], address, [false, false]],
])('%s', async (_what, events, wanted, expected) => {
  const page = Object.assign(new EventEmitter(), {
    loadURL: async () => {
      for (const name of events) page.emit(name)
      throw new Error('ERR_ABORTED')
    },
  }) as unknown as WebContents
  await loadForUser(page, address).catch(() => {})
  // Asked twice because a match clears the stored address, so the same file is refused the second
  // time.
  expect([isForUser(page, wanted), isForUser(page, wanted)]).toEqual(expected)
})
