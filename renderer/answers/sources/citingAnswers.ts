import type { ChatAnswerRecord, NewLineTurn } from '../../conversation'

export type CitingAnswer = { answer: ChatAnswerRecord } | { turn: NewLineTurn }

const shown = new WeakMap<Element, CitingAnswer>()

/** For `ref`: remembers which answer an element shows. A mark in its text finds its sources by that. */
export const showsAnswer =
  (answer: CitingAnswer) =>
  (element: Element | null): void => {
    if (element) shown.set(element, answer)
  }

export function answerAround(mark: Element): CitingAnswer | undefined {
  for (let element: Element | null = mark; element; element = element.parentElement) {
    const answer = shown.get(element)
    if (answer) return answer
  }
  return undefined
}
