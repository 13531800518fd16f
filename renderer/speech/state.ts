import { atom } from 'jotai'
import { defaultActiveVcn, type ActiveVcn } from './voices'
import { configuration } from '../shell/configuration'
import { persistedAtom } from '../shell/state/persistedAtom'

/** An answer is being read aloud. */
export const isAudioPlayingFlag = atom(false)
export const activeVcn = persistedAtom<ActiveVcn>('activeVcn', defaultActiveVcn)
/** Address of the music behind spoken answers. */
export const vcnBgm = persistedAtom('vcnBgm', `${configuration.serviceOrigin}/media/background-music.mp3`)
