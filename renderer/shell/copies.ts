/** What copies need, so that other programs show them well. */

/**
 * Mails and letters draw the lines of a table, and leave room between its columns, only where it asks for that. Our own
 * editor takes no notice. Tables that bring a look of their own keep it.
 */
export const withLines = (html: string): string =>
  html.replaceAll(/<table(?! style)/g, '<table border="1" cellpadding="5" style="border-collapse: collapse"')

/** What is selected, without the line ends around it: three clicks on a line take all up to the next words along. */
export const selectedWords = (): string => String(getSelection()).replace(/^\n+|\n+$/g, '')

/**
 * Copies what is selected as words alone, unless somebody else has copied it. The browser would take along the look of the
 * page: the dark theme's light letters, which nobody sees on white paper.
 */
export function copyWords(event: ClipboardEvent): void {
  const isInField = event.target instanceof Element && event.target.matches('input, textarea')
  if (event.defaultPrevented || isInField) return
  const words = selectedWords()
  // a picture alone has none
  if (!words.trim()) return
  event.clipboardData?.setData('text/plain', words)
  event.preventDefault()
  // office programs make cells of columns only where no HTML comes along
  if (/\S\t/.test(words)) return
  const copy = document.createElement('span')
  copy.innerText = words
  copy.style.whiteSpace = 'pre-wrap'
  // whoever gets text alone may take its signs for Markdown
  event.clipboardData?.setData('text/html', /^ | {2}|\t/m.test(words) ? copy.outerHTML : copy.innerHTML)
}
