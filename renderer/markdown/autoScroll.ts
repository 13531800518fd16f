/**
 * The page's permission to scroll to new content. Scroll followers read and write `window.allowAutoScroll`; a part of
 * the page that unfolds takes the permission away for a moment, so that the change doesn't pull the view to the bottom.
 */
declare global {
  interface Window {
    allowAutoScroll?: boolean
  }
}

let before: boolean | undefined
let end: ReturnType<typeof setTimeout> | undefined

/** Scroll followers tell here whether they follow. Beginning to follow gives the permission back at once. */
export function setAutoScroll(allowed: boolean): void {
  if (!allowed && end !== undefined) {
    before = false
    return
  }
  clearTimeout(end)
  end = undefined
  window.allowAutoScroll = allowed
}

/** Of overlapping calls the last one gives back what held before the first. */
export function suspendAutoScroll(milliseconds: number): void {
  if (end === undefined) before = window.allowAutoScroll
  clearTimeout(end)
  window.allowAutoScroll = false
  end = setTimeout(() => {
    window.allowAutoScroll = before ?? true
    end = undefined
  }, milliseconds)
}

/** For presses in a conversation: what is folded in or out must not be scrolled away from under the pointer. */
export function holdScrollForFolding({ target }: { target: EventTarget }): void {
  if (target instanceof Element && target.closest('[aria-expanded], summary')) suspendAutoScroll(350)
}
