/** Where one thing that can be pressed ends, and the next begins. Text and its fields are none: there, two presses select. */
const THINGS =
  'button, a, [type=checkbox], [type=radio], [role=button], [role^=menuitem], [aria-expanded], [aria-selected]'

/** What a press is meant for: a thing, and what that says it does. "发送" and "停止生成" are one button. */
function aimOf({ target }: Event) {
  const element = target instanceof Element ? target : document.body
  // a press on a label comes once more, from what it belongs to
  const thing = (element.closest('label')?.control ?? element).closest(THINGS)
  // what steps may say how far it has come: "播放速度 1.5x"
  const does = thing && `${thing.ariaLabel ?? thing.textContent} ${thing.ariaExpanded}`.replace(/[\d.]+/g, '')
  return { thing, does }
}

/**
 * Many people double-click everything. Where the first press has changed what lies under the mouse, the second would do
 * something that nobody meant: it doesn't count. A third one does, as when several files are taken away quickly.
 *
 * So whatever opens something says so in `aria-expanded`, or by another name.
 */
export function guardSecondPress(): void {
  let begun: ReturnType<typeof aimOf> | undefined
  /** What this press has reached, and the one before: nothing if a button was grey, or moved away under the mouse. */
  let reached: typeof begun
  let before: typeof begun
  const handleBegin = (event: PointerEvent): void => {
    before = reached
    reached = undefined
    begun = aimOf(event)
  }
  const handlePress = (event: MouseEvent): void => {
    if (event.detail === 0) return // by a key, a screen reader or a script
    const { thing, does } = aimOf(event)
    if (event.type === 'click' && thing === begun?.thing) reached = begun
    if (event.detail !== 2 || !before || (thing === before.thing && does === before.does)) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  window.addEventListener('pointerdown', handleBegin, true)
  // menus open and close by the first of the two
  for (const type of ['mousedown', 'click'] as const) window.addEventListener(type, handlePress, true)
}
