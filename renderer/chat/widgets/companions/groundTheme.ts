import { atom } from 'jotai'

/** The theme in which one can read on the picture behind the open conversation; nothing without a picture. */
export const groundThemeAtom = atom<'light' | 'dark'>()
