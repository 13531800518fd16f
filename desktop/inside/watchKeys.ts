import type { Host } from './host'
import type { KeyInput } from './parameters'
import { mayBeShortcut } from './shortcuts'

/**
 * Lets the host see a key before the page, and keep it from the page. The page stands still meanwhile, which nobody
 * should feel while typing: plain characters are only told.
 */
export function watchKeys(host: Host): void {
  let wanted = false
  host.on('watch-keys', (notice) => {
    wanted = notice.wanted
  })
  const ask = (event: KeyboardEvent): void => {
    if (!wanted) return
    const input = describeKey(event)
    const modifiers = Number(event.altKey) + 2 * Number(event.ctrlKey) + 4 * Number(event.metaKey)
    if (!mayBeShortcut({ key: event.key, modifiers })) return host.tell({ type: 'key', input })
    if (!host.askNow((id) => ({ type: 'key', id, input }))) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  addEventListener('keydown', ask, { capture: true })
  addEventListener('keyup', ask, { capture: true })
}

const describeKey = (event: KeyboardEvent): KeyInput => {
  const { key, code, repeat, isComposing, shiftKey, ctrlKey, altKey, metaKey, location } = event
  const held = { shift: shiftKey, control: ctrlKey, alt: altKey, meta: metaKey }
  return {
    type: event.type === 'keydown' ? 'keyDown' : 'keyUp',
    key,
    code,
    isAutoRepeat: repeat,
    isComposing,
    ...held,
    location,
    modifiers: Object.entries(held).flatMap(([name, isHeld]) => (isHeld ? [name] : [])),
  }
}
