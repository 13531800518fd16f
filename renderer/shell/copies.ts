/** What copies need, so that other programs show them well. */

/**
 * Mails and letters draw the lines of a table, and leave room between its columns, only where it asks for that. Our own
 * editor takes no notice. Tables that bring a look of their own keep it.
 */
export const withLines = (html: string): string =>
  html.replaceAll(/<table(?! style)/g, '<table border="1" cellpadding="5" style="border-collapse: collapse"')

/**
 * Copies what is selected as words alone, unless somebody else has copied it. The browser would take along the look of the
 * page: the dark theme's light letters, which nobody sees on white paper.
 */
export function copyWords(event: ClipboardEvent): void {
  const isInField = event.target instanceof Element && event.target.matches('input, textarea')
  if (event.defaultPrevented || isInField) return
  const words = String(getSelection())
  // a picture alone has none
  if (!words.trim()) return
  const copy = document.createElement('span')
  copy.innerText = words
  copy.style.whiteSpace = 'pre-wrap'
  event.clipboardData?.setData('text/plain', words)
  // whoever gets text alone may take its signs for Markdown
  event.clipboardData?.setData('text/html', /\s\s|\t/.test(words) ? copy.outerHTML : copy.innerHTML)
  event.preventDefault()
}
