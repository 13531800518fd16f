import { getDefaultStore } from 'jotai'
import { interviewPluginQuestionAtom } from '../../markdown'
import { questionAtom } from './state'

/** The composer's text area holds the text itself; the atoms follow it for everybody else. */
export function mirrorQuestion(text: string): void {
  const { set } = getDefaultStore()
  set(questionAtom, text)
  set(interviewPluginQuestionAtom, text)
}

/** Puts a text into the composer. */
export function writeQuestion(input: HTMLTextAreaElement | null, text: string): void {
  if (input) input.value = text
  mirrorQuestion(text)
}
