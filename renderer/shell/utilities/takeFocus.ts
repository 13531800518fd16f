import { isBehindDialog } from './isBehindDialog'

/** Lets the user type, unless they work with the keyboard elsewhere, in a dialog, or mark a text to copy. */
export function takeFocus(input: HTMLElement): void {
  const { activeElement } = document
  const isElsewhere = activeElement?.matches(':focus-visible') && !input.parentElement?.contains(activeElement)
  const hasMarked = document.getSelection()?.isCollapsed === false
  if (!isElsewhere && !hasMarked && !isBehindDialog(input)) input.focus({ preventScroll: true })
}
