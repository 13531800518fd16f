import type { Host } from './host'
import { listenForGood } from './listenForGood'
import type { KeyInput } from './parameters'
import { mayBeShortcut } from './shortcuts'

/**
 * Lets the host see a key before the page, and keep it from the page. The page stands still meanwhile, which nobody
 * should feel while typing: plain characters are only told, and so are all keys in a frame. So is a key that comes up: what
 * it did when it went down may be leading the page elsewhere, and then Chromium lets no answer in.
 */
export function watchKeys(host: Host): void {
  const isInner = window !== window.top
  let wanted = isInner
  host.on('watch-keys', (notice) => {
    wanted = notice.wanted
  })
  const ask = (event: KeyboardEvent): void => {
    if (!wanted || !event.isTrusted) return
    const input = describeKey(event)
    const modifiers = Number(event.altKey) + 2 * Number(event.ctrlKey) + 4 * Number(event.metaKey)
    const isAsked = event.type === 'keydown' && !isInner && mayBeShortcut({ key: event.key, modifiers })
    if (!isAsked) return host.tell({ type: 'key', input })
    if (!host.askNow((id) => ({ type: 'key', id, input }))) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  listenForGood('keydown', ask)
  listenForGood('keyup', ask)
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
