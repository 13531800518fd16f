import { atom } from 'jotai'
import type { Id } from '../../shared/service/endpoint'

/** Rounds of questions in the open conversation. */
export const curDialogRound = atom(0)
/** Id of the newest topic; empty before there is one. */
export const lastChildChatIdAtom = atom<Id>('')
