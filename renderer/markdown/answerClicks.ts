import { getDefaultStore } from 'jotai'
import type { KeyboardEvent, MouseEvent, SyntheticEvent } from 'react'
import { interviewPluginQuestionAtom } from './interviewQuestion'
import { copyWhole } from './copyText'
import { offerPictureAgain, releasePicture } from './drawing/heldMedia'

/** What a click does inside the drawn text of any answer. */
export function handleAnswerClick(event: MouseEvent): void {
  const { target } = event
  if (!(target instanceof Element)) return
  if (target.closest('.code-block-header__copy')) {
    const code = target.closest('.code-block-wrapper')?.querySelector('.inner-code')?.textContent ?? ''
    copyWhole(code.replace(/\n$/, ''))
  }
  const picture = target.closest<HTMLElement>('.held-picture')
  if (picture) {
    event.preventDefault() // it may stand in a link
    releasePicture(picture)
  }
  const panel = target.closest('.plugin-call__header')
  panel?.setAttribute('aria-expanded', String(panel.getAttribute('aria-expanded') !== 'true'))
  const question = target.closest('.interview_plugin_expand_question u')
  if (question) getDefaultStore().set(interviewPluginQuestionAtom, question.textContent.trim())
}

/** The HTML of an answer may not hold real buttons: the keys that press one are handed on as a click. */
export function handleAnswerKey(event: KeyboardEvent): void {
  if (!(event.target instanceof HTMLElement) || event.target.role !== 'button') return
  if (event.key !== 'Enter' && event.key !== ' ') return
  event.preventDefault()
  event.target.click()
}

/** Something in the text didn't load. */
export function handleAnswerError({ target }: SyntheticEvent): void {
  if (target instanceof HTMLImageElement && target.src) offerPictureAgain(target)
}
