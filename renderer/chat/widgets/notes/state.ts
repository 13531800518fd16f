/*
 * Holds whether the notes are open; opening them first stops the spoken answer.
 */
import { atom, getDefaultStore } from 'jotai'
import { answerSpeaker } from '../../../speech'

export const areNotesOpen = atom(false)

export function openNotes(): void {
  answerSpeaker.stop()
  getDefaultStore().set(areNotesOpen, true)
}
