/**
 * The text of an input when more was understood. Words may still change as long as nobody has typed behind them; what was
 * typed meanwhile stays.
 *
 * @param heard what was understood before
 */
export function withSpoken(value: string, heard: string, text: string): string {
  let settled = 0
  while (!value.endsWith(heard.slice(settled))) settled++
  return value.slice(0, value.length - heard.length + settled) + text.slice(settled)
}

/** The caret goes to where the words will stand. Only once: while they come, the user may write elsewhere. */
export function awaitSpoken(input: HTMLTextAreaElement): void {
  input.focus({ preventScroll: true })
  input.setSelectionRange(input.value.length, input.value.length)
}

export function writeSpoken(input: HTMLTextAreaElement, heard: string, text: string): void {
  const { value, selectionStart, selectionEnd } = input
  // React doesn't tell of a value that was set
  input.setRangeText(withSpoken(value, heard, text), 0, value.length, 'end')
  // somebody who corrects what stands before goes on there
  if (selectionEnd < value.length) input.setSelectionRange(selectionStart, selectionEnd)
  else input.scrollTop = input.scrollHeight
  // whoever follows the typed text follows this one, too
  input.dispatchEvent(new Event('input', { bubbles: true }))
}
