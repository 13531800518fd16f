import { isBehindDialog } from './isBehindDialog'

/** Lets the user type, unless they work with the keyboard elsewhere, in a dialog, or mark a text to copy. */
export function takeFocus(input: HTMLElement): void {
  if (isBehindDialog(input)) return takeLostFocus(input)
  const { activeElement } = document
  const isElsewhere = activeElement?.matches(':focus-visible') && !input.parentElement?.contains(activeElement)
  const hasMarked = document.getSelection()?.isCollapsed === false
  if (!isElsewhere && !hasMarked) input.focus({ preventScroll: true })
}

/** Once the dialog has closed, if what it would give the focus back to is gone. */
function takeLostFocus(input: HTMLElement): void {
  const sizes = new ResizeObserver(() => {
    if (input.isConnected && isBehindDialog(input)) return
    sizes.disconnect()
    const { activeElement } = document
    const isLost = activeElement === document.body || !activeElement?.checkVisibility()
    if (isLost && input.checkVisibility()) input.focus({ preventScroll: true })
  })
  for (const dialog of document.querySelectorAll('[aria-modal="true"]')) sizes.observe(dialog)
}
