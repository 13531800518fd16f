/*
 * Turns mouse, wheel and drop events into messages for the application. A press decides what
 * `held` is: a page, which then gets the movements even beyond its picture, or a function that
 * moves or resizes a window; letting go clears it. Movement and release are heard on the whole
 * browser window, so a drag goes on outside the desktop element. Positions sent to a page count
 * from the top left corner of its picture.
 */
import type { Rectangle } from 'electron'
import type { PersonMessage } from '../messages'
import { tell, upload } from './host'
import { stateOf } from './windows'

type MouseType = Extract<PersonMessage, { type: 'mouse' }>['event']['type']

const BUTTONS = ['left', 'middle', 'right', 'back', 'forward'] as const
const LINE = 16

/** What the pressed button holds: a page that gets all further movements, or a window that follows the pointer. */
let held: HTMLImageElement | ((event: MouseEvent) => void) | undefined

/** The page that was told last where the pointer is. */
let under: HTMLImageElement | undefined

/**
 * One bit for each key, so Ctrl with Shift gives 2 + 8 = 10.
 */
export const modifiersOf = (event: MouseEvent | KeyboardEvent): number =>
  Number(event.altKey) + 2 * Number(event.ctrlKey) + 4 * Number(event.metaKey) + 8 * Number(event.shiftKey)

export function followPointer(desktop: HTMLElement, onPress: (event: MouseEvent) => void): void {
  desktop.addEventListener('mousedown', (event) => {
    event.preventDefault() // the keyboard stays where it is
    // Comes first, so that what it tells, such as the closing of an open menu, is queued before
    // the press.
    onPress(event)
    press(event)
  })
  addEventListener('mousemove', (event) => {
    tell({ type: 'cursor', x: event.clientX, y: event.clientY })
    if (typeof held === 'function') held(event)
    else moveOver(held ?? pageAt(event), event)
    for (const page of followersAt(event)) send('mouseMoved', event, page)
  })
  addEventListener('mouseup', (event) => {
    if (held instanceof HTMLImageElement) send('mouseReleased', event, held)
    held = undefined
  })
  // In a passive listener `preventDefault` would do nothing, and the browser would scroll or zoom
  // by itself.
  desktop.addEventListener('wheel', turnWheel, { passive: false })
  desktop.addEventListener('contextmenu', (event) => event.preventDefault())
  desktop.addEventListener('dragover', (event) => event.preventDefault())
  desktop.addEventListener('drop', (event) => void dropFiles(event))
}

/**
 * The page that was left gets a last movement to -1, -1, a point outside it. Without a page on
 * either side, `send` does nothing.
 */
function moveOver(page: HTMLImageElement | undefined, event: MouseEvent): void {
  // else what the pointer was on stays marked
  if (page !== under) send('mouseMoved', event, under, { x: -1, y: -1 })
  under = page
  send('mouseMoved', event, page)
}

const pageAt = ({ target }: Event): HTMLImageElement | undefined =>
  target instanceof HTMLImageElement && target.dataset.page ? target : undefined

/** Pages that clicks pass through, and that still want to know where the pointer is. */
const followersAt = ({ clientX, clientY }: MouseEvent): HTMLImageElement[] =>
  [...document.querySelectorAll<HTMLImageElement>('.follows img')].filter((page) => {
    const { left, top, right, bottom } = page.getBoundingClientRect()
    // Right and bottom edges don't count, so a point where two pages meet belongs to one of them.
    return clientX >= left && clientX < right && clientY >= top && clientY < bottom
  })

function press(event: MouseEvent): void {
  const target = event.target as HTMLElement
  // The task bar lies inside the desktop element, so its presses arrive here too; its buttons
  // answer clicks themselves.
  if (target.closest('nav')) return
  const page = pageAt(event)
  const window = stateOf(target)
  if (!window) return tell({ type: 'leave-windows' })
  if (target.closest('button')) return
  const { edge } = target.dataset
  if (edge) held = resizing(window.id, window, edge, event)
  else if (!page || (page.classList.contains('drags-window') && event.button === 0)) {
    // The first press of a double click has already asked for the focus; the second starts no
    // movement.
    if (event.detail === 2) tell({ type: 'window', id: window.id, action: 'toggle-maximized' })
    else {
      tell({ type: 'window', id: window.id, action: 'focus' })
      if (!window.maximized) held = moving(window.id, window, event)
    }
  } else {
    held = page
    send('mousePressed', event, page)
  }
}

/**
 * Counts from where the press began, not from the last event, so messages may be skipped without
 * drift: a window at x 100, pressed at 300, is at 150 once the pointer is at 350. The top never
 * goes above the desktop.
 */
const moving =
  (id: number, { x, y, width, height }: Rectangle, start: MouseEvent) =>
  (event: MouseEvent): void =>
    tell({
      type: 'bounds',
      id,
      bounds: {
        x: x + event.clientX - start.clientX,
        y: Math.max(0, y + event.clientY - start.clientY),
        width,
        height,
      },
    })

/**
 * `edge` may name two sides at a corner. Pulling the west side also moves x, so that the east side
 * stays: x 100 and width 400, pulled 30 to the right, become 130 and 370.
 */
const resizing =
  (id: number, { x, y, width, height }: Rectangle, edge: string, start: MouseEvent) =>
  (event: MouseEvent): void => {
    const [right, down] = [event.clientX - start.clientX, event.clientY - start.clientY]
    const bounds = { x, y, width, height }
    if (edge.includes('e')) bounds.width += right
    if (edge.includes('s')) bounds.height += down
    if (edge.includes('w')) Object.assign(bounds, { x: x + right, width: width - right })
    if (edge.includes('n')) Object.assign(bounds, { y: y + down, height: height - down })
    tell({ type: 'bounds', id, bounds })
  }

function send(type: MouseType, event: MouseEvent, page: HTMLImageElement | undefined, further = {}): void {
  if (!page) return
  const { left, top } = page.getBoundingClientRect()
  const isPress = type === 'mousePressed' || type === 'mouseReleased'
  // `event.buttons` gives the right button 2 and the middle one 4, while `BUTTONS` follows
  // `event.button`, where the middle comes second. With left and right down, 3, the answer is
  // left.
  const held = BUTTONS.find((_name, index) => event.buttons & [1, 4, 2, 8, 16][index]!)
  tell({
    type: 'mouse',
    page: Number(page.dataset.page),
    event: {
      type,
      x: event.clientX - left,
      y: event.clientY - top,
      button: isPress ? BUTTONS[event.button] : (held ?? 'none'),
      buttons: event.buttons,
      clickCount: isPress ? Math.max(event.detail, 1) : 0,
      modifiers: modifiersOf(event),
      ...further,
    },
  })
}

function turnWheel(event: WheelEvent): void {
  event.preventDefault()
  // Some browsers count the wheel in lines: 3 lines become 48 pixels.
  const unit = event.deltaMode === WheelEvent.DOM_DELTA_LINE ? LINE : 1
  send('mouseWheel', event, pageAt(event), { deltaX: event.deltaX * unit, deltaY: event.deltaY * unit })
}

async function dropFiles(event: DragEvent): Promise<void> {
  event.preventDefault()
  const page = pageAt(event)
  const files = [...(event.dataTransfer?.files ?? [])]
  if (!page || files.length === 0) return
  // Measured before the upload, since the window may have moved by the time it ends.
  const { left, top } = page.getBoundingClientRect()
  const position = { x: event.clientX - left, y: event.clientY - top }
  tell({ type: 'drop-files', page: Number(page.dataset.page), ...position, files: await upload(files) })
}
