/** Whether a modal dialog stands over the element: focus put there is pulled back, and may miss its former place. */
export function isBehindDialog(element: Element): boolean {
  const dialogs = [...document.querySelectorAll('[aria-modal="true"]')].filter((dialog) => dialog.checkVisibility())
  return dialogs.length > 0 && !dialogs.some((dialog) => dialog.contains(element))
}
