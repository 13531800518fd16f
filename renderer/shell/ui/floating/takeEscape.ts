import type { KeyboardEvent as ReactKeyboardEvent } from 'react'

/** Dialogs, pictures and menus of the kit hear keys last of all, and don't say that they use one. */
const FLOATING = ['modal-wrap', 'image-preview', 'popover', 'dropdown', 'select-dropdown', 'picker-dropdown']
  .map((name) => `.ant-${name}`)
  .join()

export const isAnythingFloating = (): boolean =>
  Array.from(document.querySelectorAll(FLOATING)).some((one) => one.checkVisibility())

/** Escape closes one thing. True: nothing above wants the key, and it is used now. */
export function takeEscape(event: KeyboardEvent | ReactKeyboardEvent): boolean {
  const { isComposing } = 'nativeEvent' in event ? event.nativeEvent : event
  if (event.key !== 'Escape' || event.defaultPrevented || isComposing) return false
  if (isAnythingFloating()) return false
  event.preventDefault()
  return true
}
