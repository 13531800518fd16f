import { EventEmitter } from 'node:events'

/**
 * Emits "change" when a page or the host has put something into the clipboard, and "paste" when the host wants to paste:
 * whoever listens then brings something newer first.
 */
export const clipboardChange = new EventEmitter()
