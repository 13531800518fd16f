/**
 * Whether something is being answered, as pages say it. Several may answer at once, and none can say that it has stopped
 * when it reloads, crashes or closes: a flag holds for as long as any document holds it up.
 */
import type { WebContents } from 'electron'
import { mainStore } from './mainStore'

const RESTING: Readonly<Record<string, boolean>> = {
  'is-answer-loading': false,
  'is-answer-complete': true,
  // of the side panel
  'right-is-answer-loading': false,
  'right-is-answer-completed': true,
}
const holders = new Map(Object.keys(RESTING).map((key) => [key, new Set<WebContents>()]))
const followed = new WeakSet<WebContents>()

export const isAnswerFlag = (key: string): boolean => holders.has(key)

/** No answer survives the process that streamed it. */
export function resetAnswerFlags(): void {
  for (const [key, value] of Object.entries(RESTING)) mainStore.set(key, value)
  mainStore.delete('ppt-gen-process')
}

export function setAnswerFlag(page: WebContents, key: string, value: unknown): void {
  const holding = holders.get(key)!
  if (value === RESTING[key]) holding.delete(page)
  else holding.add(page)
  mainStore.set(key, holding.size > 0 ? !RESTING[key] : RESTING[key])
  follow(page)
}

function follow(page: WebContents): void {
  if (followed.has(page)) return
  followed.add(page)
  const end = (): void => {
    for (const [key, holding] of holders) if (holding.has(page)) setAnswerFlag(page, key, RESTING[key])
  }
  page.on('did-navigate', end)
  page.on('render-process-gone', end)
  page.once('destroyed', end)
}
