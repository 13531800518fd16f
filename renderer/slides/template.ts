import { atom, getDefaultStore } from 'jotai'
import type { Id } from '../../shared/service/endpoint'

const ENTRY = 'templateId'
/** What an outline is stored and made with when none was chosen. */
const USUAL = 203

const keptTemplate = atom(sessionStorage.getItem(ENTRY) ?? '')

/** Of the next deck, wherever it was chosen; empty: none. Templates are told apart by the text of their ids. */
export const templateAtom = atom(
  (get) => get(keptTemplate),
  (_get, set, id: Id) => {
    sessionStorage.setItem(ENTRY, String(id))
    set(keptTemplate, String(id))
  },
)

export const chosenTemplate = (): string => getDefaultStore().get(templateAtom)
export const templateToSend = (): Id => chosenTemplate() || USUAL
