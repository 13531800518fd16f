import { EventEmitter } from 'node:events'

/** Emits "change" when a page or the host has put something into the clipboard. */
export const clipboardChange = new EventEmitter()
