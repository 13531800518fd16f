/** Fills the clipboard with a text in several formats, by their types. Answers whether it worked. */
export function copyFormats(formats: Record<string, string>): boolean {
  let taken = false
  // filling the clipboard from the event leaves the page's focus and selection alone
  const fill = (event: ClipboardEvent): void => {
    for (const [type, text] of Object.entries(formats)) event.clipboardData?.setData(type, text)
    event.preventDefault()
    event.stopImmediatePropagation()
    taken = true
  }
  window.addEventListener('copy', fill, true)
  try {
    return document.execCommand('copy') && taken
  } catch {
    return false
  } finally {
    window.removeEventListener('copy', fill, true)
  }
}
