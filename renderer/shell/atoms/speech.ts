import { atom } from 'jotai'
import { defaultActiveVcn, type ActiveVcn } from '../../speech/voices'
import { configuration } from '../configuration'
import { persistedAtom } from './persistedAtom'

/** An answer is being read aloud. */
export const isAudioPlayingFlag = atom(false)
export const activeVcn = persistedAtom<ActiveVcn>('activeVcn', defaultActiveVcn)
/** Address of the music behind spoken answers. */
export const vcnBgm = persistedAtom('vcnBgm', `${configuration.serviceOrigin}/media/background-music.mp3`)
