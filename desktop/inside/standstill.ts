/**
 * How the host answers a page that stands still: the page runs `lookForAnswer` again and again, and the host sets a
 * breakpoint there whose condition puts the answer into the question and never holds. So the page is busy, as in the real
 * shell, but never paused: a pause swallows the ends of animations, for which dialogs wait before they go away.
 */
export const LOOK_FOR_ANSWER = `function lookForAnswer(question) {
  return question.answer
}`
/** Counted from the first line of the script that begins with the function. */
export const ANSWER_LINE = 1
/** By which the script is found; a page can use the same name, but not in a world of its own. */
export const STANDSTILL_SCRIPT = 'desktop-bridge'

/** An answer that is still there when the next question comes does nothing. */
export const placeAnswer = (id: number, text: string): string =>
  `question.id === ${id} && (question.answer = ${JSON.stringify(text)}, false)`
