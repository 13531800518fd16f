/** Where one thing that can be pressed ends, and the next begins. */
const THINGS = 'button, a, input, textarea, [role=button], [role^=menuitem], [aria-selected]'

/** What a press is meant for: a thing, and what that says it does. "发送" and "停止生成" are one button. */
function aimOf({ target }: Event) {
  const element = target instanceof Element ? target : document.body
  // a press on a label comes once more, from what it belongs to
  const thing = element.closest('label')?.control ?? element.closest(THINGS)
  // what steps may say how far it has come: "播放速度 1.5x"
  const does = thing && `${thing.ariaLabel ?? thing.textContent} ${thing.ariaExpanded}`.replace(/[\d.]+/g, '')
  return { thing: thing ?? element, does }
}

/**
 * Many people double-click everything. Where the first press has changed what lies under the mouse, the second would do
 * something that nobody meant: it doesn't count. A third one does, as when several files are taken away quickly.
 */
export function guardSecondPress(): void {
  /** What this press has reached, and the one before: nothing if a button was grey, or moved away under the mouse. */
  let reached: ReturnType<typeof aimOf> | undefined
  let before: typeof reached
  let begun: Element | undefined
  const handlePress = (event: PointerEvent): void => {
    before = reached
    reached = undefined
    begun = aimOf(event).thing
  }
  const handleClick = (event: MouseEvent): void => {
    if (event.detail === 0) return // by a key, a screen reader or a script
    const aim = aimOf(event)
    if (aim.thing === begun) reached = aim
    if (event.detail !== 2 || !before || (aim.thing === before.thing && aim.does === before.does)) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  window.addEventListener('pointerdown', handlePress, true)
  window.addEventListener('click', handleClick, true)
}
