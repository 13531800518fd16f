import { paste } from './clipboard'
import { tell } from './host'
import { modifiersOf } from './pointer'

/** The mac's command key does what the control key does elsewhere. */
const isMac = /Mac/.test(navigator.userAgent)
const COMMAND = 4
const CONTROL = 2

/** An invisible field takes the keyboard, so that input methods, dictation and pasting work as in any field. */
export function followKeyboard(field: HTMLTextAreaElement): void {
  field.addEventListener('keydown', (event) => pressKey(event))
  field.addEventListener('keyup', (event) => {
    if (isComposing(event)) return
    event.preventDefault() // else Firefox opens its menu when Alt is let go
    sendKey('keyUp', event, '')
  })
  field.addEventListener('compositionupdate', ({ data }) => tell({ type: 'compose', text: data }))
  field.addEventListener('compositionend', ({ data }) => {
    tell(data ? { type: 'text', text: data } : { type: 'compose', text: '' })
    field.value = ''
  })
  field.addEventListener('input', (event) => {
    if ((event as InputEvent).isComposing) return
    if (field.value) tell({ type: 'text', text: field.value })
    field.value = ''
  })
  field.addEventListener('paste', paste)
}

/** While an input method works, keys belong to it. */
const isComposing = (event: KeyboardEvent): boolean =>
  event.isComposing || event.key === 'Process' || event.key === 'Dead'

function pressKey(event: KeyboardEvent): void {
  if (isComposing(event)) return
  const isCommand = event.ctrlKey || event.metaKey
  // the browser itself must see these: only then it gives its clipboard
  if (isCommand ? event.key.toLowerCase() === 'v' : event.shiftKey && event.key === 'Insert') return
  event.preventDefault()
  const text = event.key === 'Enter' ? '\r' : event.key.length === 1 ? event.key : ''
  const writes = text !== '' && (!isCommand || event.getModifierState('AltGraph'))
  sendKey(writes ? 'keyDown' : 'rawKeyDown', event, writes ? text : '')
}

function sendKey(type: 'keyDown' | 'rawKeyDown' | 'keyUp', event: KeyboardEvent, text: string): void {
  let modifiers = modifiersOf(event)
  if (isMac && modifiers & COMMAND) modifiers = (modifiers & ~COMMAND) | CONTROL
  tell({
    type: 'key',
    event: {
      type,
      key: event.key,
      code: event.code,
      windowsVirtualKeyCode: event.keyCode,
      location: event.location,
      autoRepeat: event.repeat,
      modifiers,
      ...(text && { text }),
    },
  })
}
