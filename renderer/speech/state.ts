import { atom } from 'jotai'
import { defaultActiveVcn, type ActiveVcn } from './voices'
import { persistedAtom } from '../shell/state/persistedAtom'

/** An answer is being read aloud. */
export const isAudioPlayingFlag = atom(false)
/** Which one, by its id, and whether its voice is still being fetched. */
export const readAloudState = atom({ playSid: '', isLoading: false })
export const activeVcn = persistedAtom<ActiveVcn>('activeVcn', defaultActiveVcn)
