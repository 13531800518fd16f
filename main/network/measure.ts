/** What a site makes the host do by itself, such as handling a message or writing a line into the log, has a limit. */
import { serialize } from 'node:v8'
import type { WebContents } from 'electron'

/** More than the pointer moves in a second: a page may follow it. */
const MOST_IN_A_SECOND = 100
/** Bytes. */
const LONGEST = 20_000

const counts = new WeakMap<WebContents, { second: number; count: number }>()

/** Whether the page asks for more than anybody needs; each call counts. */
export function isFlood(page: WebContents): boolean {
  const second = Math.floor(performance.now() / 1000)
  const last = counts.get(page)
  const count = last?.second === second ? last.count + 1 : 1
  counts.set(page, { second, count })
  return count > MOST_IN_A_SECOND
}

export const isLong = (values: unknown[]): boolean => serialize(values).length > LONGEST
