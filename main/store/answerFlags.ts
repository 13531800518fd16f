/**
 * Whether something is being answered, as pages say it. Several may answer at once, and none can say that it has stopped
 * when it reloads, crashes or closes: a flag holds for as long as any document holds it up.
 */
import type { WebContents } from 'electron'
import { whenDocumentEnds } from '../whenDocumentEnds'
import { mainStore } from './mainStore'

/** Undefined: not in the store. */
const RESTING: Readonly<Record<string, unknown>> = {
  'is-answer-loading': false,
  'is-answer-complete': true,
  // of the side panel
  'right-is-answer-loading': false,
  'right-is-answer-completed': true,
  // a step of the slide generator: one of them is an answer that is being written
  'ppt-gen-process': undefined,
}
const BUSY: typeof RESTING = {
  'is-answer-loading': true,
  'is-answer-complete': false,
  'right-is-answer-loading': true,
  'right-is-answer-completed': false,
  'ppt-gen-process': 'outline',
}
const holders = new Map(Object.keys(RESTING).map((key) => [key, new Set<WebContents>()]))
const followed = new WeakSet<WebContents>()

export const isAnswerFlag = (key: string): boolean => holders.has(key)

/** No answer survives the process that streamed it. */
export function resetAnswerFlags(): void {
  for (const [key, value] of Object.entries(RESTING)) mainStore.set(key, value)
}

export function setAnswerFlag(page: WebContents, key: string, value: unknown): void {
  const holding = holders.get(key)!
  if (value === BUSY[key]) holding.add(page)
  else holding.delete(page)
  mainStore.set(key, holding.size > 0 ? BUSY[key] : value)
  follow(page)
}

function follow(page: WebContents): void {
  if (followed.has(page)) return
  followed.add(page)
  whenDocumentEnds(page, () => {
    for (const [key, holding] of holders) if (holding.has(page)) setAnswerFlag(page, key, RESTING[key])
  })
}
