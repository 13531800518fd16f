import { enabledPluginIds } from '../../conversation'
import { atom, getDefaultStore } from 'jotai'
import { EMAIL_PLUGINID, INTERVIEW_PLUGINID, STRAND_PLUGINID, TRANSLATE_PLUGINID } from '../../markdown'
import { isAnythingFloating } from '../../shell/ui/floating/takeEscape'

const { get, set } = getDefaultStore()

/** Id of the answer beside which the user learns of sharing and keeping. */
export const highlightedAnswerAtom = atom<string | null>(null)

const COUNTER = 'chatSuccessCount'
const DUE = 2
const DURATION = 3000
/** What an answer brings along still moves its buttons. */
const SETTLING = 500
let next: ReturnType<typeof setTimeout> | undefined
/** What these make is for one person. */
const personal = new Set([TRANSLATE_PLUGINID, EMAIL_PLUGINID, INTERVIEW_PLUGINID, STRAND_PLUGINID])

/** Counts finished answers: the second one ever gets the hint. */
export function countSuccess(sid: string): void {
  const count = Number(localStorage.getItem(COUNTER)) + 1
  if (!sid || count > DUE || personal.has(get(enabledPluginIds))) return
  localStorage.setItem(COUNTER, String(count))
  if (count < DUE) return
  next = setTimeout(() => showShareHint(sid), SETTLING)
}

function showShareHint(sid: string): void {
  // under a dialog nobody would see it, and Escape would go to the hint: the kit closes what was opened last
  if (isAnythingFloating()) {
    next = setTimeout(() => showShareHint(sid), SETTLING)
    return
  }
  set(highlightedAnswerAtom, sid)
  next = setTimeout(hideShareHint, DURATION)
  // a press may move the buttons, and the hint would stay where they were
  document.addEventListener('pointerdown', hideShareHint, { once: true })
}

export function hideShareHint(): void {
  clearTimeout(next)
  set(highlightedAnswerAtom, null)
}
