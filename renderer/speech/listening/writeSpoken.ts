/**
 * The text of an input when more was understood. Words may still change as long as nobody has typed behind them; what was
 * typed meanwhile stays.
 *
 * @param heard what was understood before, as it was written
 */
export function withSpoken(value: string, heard: string, text: string): string {
  if (value.endsWith(heard)) return value.slice(0, value.length - heard.length) + text
  return value + (text.startsWith(heard) ? text.slice(heard.length) : '')
}

export function writeSpoken(input: HTMLTextAreaElement, heard: string, text: string): void {
  input.value = withSpoken(input.value, heard, text)
  input.scrollTop = input.scrollHeight
  // whoever follows the typed text follows this one, too
  input.dispatchEvent(new Event('input', { bubbles: true }))
}
