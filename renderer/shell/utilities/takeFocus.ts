/** Lets the user type, unless they work with the keyboard elsewhere or mark a text to copy. */
export function takeFocus(input: HTMLElement): void {
  const { activeElement } = document
  const isElsewhere = activeElement?.matches(':focus-visible') && !input.parentElement?.contains(activeElement)
  const hasMarked = document.getSelection()?.isCollapsed === false
  if (!isElsewhere && !hasMarked) input.focus({ preventScroll: true })
}
