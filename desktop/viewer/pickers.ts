import { callInBridge } from '../contents/execution'
import { WebContents } from '../contents/webContents'
import { awaitLastEvent } from './input'
import type { PersonMessage, PickerState, ViewerMessage } from './messages'

/** They press buttons, or open what a field offers. */
const OPENING_KEYS: readonly unknown[] = ['Enter', ' ', 'F4', 'ArrowDown']

export const mayOpenPicker = ({ event }: Extract<PersonMessage, { type: 'mouse' | 'key' }>): boolean =>
  event.type === 'mouseReleased' || (event.type === 'keyUp' && OPENING_KEYS.includes(event.key))

/**
 * The calendar, clock or colours of a field are a window of Chromium's own that no picture shows. If the person has just
 * opened one, this closes it, and the viewer's browser opens its own.
 */
export async function movePicker(send: (message: ViewerMessage) => void): Promise<void> {
  const contents = WebContents.getFocusedWebContents()
  if (!contents) return
  await awaitLastEvent()
  // it may have closed the page
  const picker = await callInBridge(contents, takeOpenField, contents.getZoomFactor(), false).catch(() => undefined)
  if (picker) send({ type: 'pick', page: contents.id, picker })
}

/** Nobody waits for it: the page may open a box that the person must answer first, or have gone. */
export function fillPicked({ page, value, event }: Extract<PersonMessage, { type: 'picked' }>): void {
  const contents = WebContents.fromId(page)
  if (contents) void callInBridge(contents, fillField, { value, event }).catch(() => {})
}

declare global {
  var pickedField: HTMLInputElement | undefined
}

/** Runs in the page, as text. */
function takeOpenField(zoom: number): PickerState | undefined {
  const types = ['date', 'datetime-local', 'month', 'week', 'time', 'color']
  const field = document.querySelector<HTMLInputElement>('input:open')
  if (!field || !types.includes(field.type)) return undefined
  // a button may have opened it, and has the focus
  globalThis.pickedField = field
  const { cssText } = field.style
  field.style.setProperty('display', 'none', 'important')
  field.getBoundingClientRect() // without a place in the page it has no calendar
  field.style.cssText = cssText
  const { x, y, width, height } = field.getBoundingClientRect()
  const { type, value, min, max, step } = field
  const place = { x: x * zoom, y: y * zoom, width: width * zoom, height: height * zoom }
  return { place, attributes: { type, value, min, max, step } }
}

/** Runs in the page, as text. */
function fillField({ value, event }: { value: string; event: string }): void {
  const { pickedField } = globalThis // none in a new document
  if (!pickedField) return
  if (event === 'input') pickedField.value = value
  pickedField.dispatchEvent(new Event(event, { bubbles: true }))
}
