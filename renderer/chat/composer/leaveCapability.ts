/*
 * Puts the atoms that describe the chosen capability back to their neutral values. The slide
 * template is checked first, because buttonsInfo is overwritten right after.
 */
import { getDefaultStore } from 'jotai'
import { buttonsInfo } from '../../conversation'
import { askPptTemplateType } from '../../slides'
import { NO_CAPABILITY } from './capabilities'
import { contentInfoOne } from './state'

const SLIDES = 2

/** The next question is a plain one. */
export function leaveCapability(): void {
  const { get, set } = getDefaultStore()
  if (get(buttonsInfo).buttonsType === SLIDES) set(askPptTemplateType, 0)
  set(buttonsInfo, NO_CAPABILITY)
  set(contentInfoOne, {})
}
