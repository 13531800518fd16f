import { atom, getDefaultStore } from 'jotai'

/** Id of the answer beside which the user learns of sharing and keeping. */
export const highlightedAnswerAtom = atom<string | null>(null)

const COUNTER = 'chatSuccessCount'
const DUE = 2
const DURATION = 3000

/** Counts finished answers: the second one ever gets the hint. */
export function countSuccess(sid: string): void {
  const count = Number(localStorage.getItem(COUNTER)) + 1
  if (!sid || count > DUE) return
  localStorage.setItem(COUNTER, String(count))
  if (count < DUE) return
  const { set } = getDefaultStore()
  set(highlightedAnswerAtom, sid)
  setTimeout(hideShareHint, DURATION)
}

export const hideShareHint = (): void => getDefaultStore().set(highlightedAnswerAtom, null)
