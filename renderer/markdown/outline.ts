import { atom } from 'jotai'

/** Heading of the chapter selected in the outline. */
export const activeH = atom('')
