import { getDefaultStore } from 'jotai'
import { buttonsInfo } from '../../conversation'

interface SentQuestion {
  /** As it was typed. */
  text: string
  /** As it was asked, in the words of its capability. */
  prompt: string
  capability: { buttonsName: string; buttonsType: number }
}

let last: SentQuestion | undefined

export const rememberSent = (question: SentQuestion): void => void (last = question)

/** Neither taken back nor followed by another one. */
export const isLastSent = (text: string): boolean => last?.text === text

/** A question that didn't go after all: the text as it was typed, for the same capability. */
export function takeBackSent(prompt: string): string {
  if (last?.prompt !== prompt) return prompt
  const { text, capability } = last
  last = undefined
  getDefaultStore().set(buttonsInfo, capability)
  return text
}
