import { callInBridge } from '../contents/execution'
import { WebContents } from '../contents/webContents'
import type { PersonMessage, PickerState } from './messages'

/**
 * The calendar, clock or colours of a field are a window of Chromium's own that no picture shows. If a press has opened one,
 * this closes it and answers what the viewer's browser needs to open its own.
 */
export async function takePicker(page: number): Promise<PickerState | undefined> {
  const contents = WebContents.fromId(page)
  return contents && callInBridge(contents, takeOpenField, contents.getZoomFactor())
}

export async function fillPicked({ page, value }: Extract<PersonMessage, { type: 'picked' }>): Promise<void> {
  const contents = WebContents.fromId(page)
  if (contents) await callInBridge(contents, fillField, value)
}

declare let pickedField: HTMLInputElement | undefined

/** Runs in the page, as text. */
function takeOpenField(zoom: number): PickerState | undefined {
  const field = document.querySelector<HTMLInputElement>('input:open')
  if (!field) return undefined
  // a button may have opened it, and has the focus
  Object.assign(globalThis, { pickedField: field })
  const { display } = field.style
  field.style.display = 'none'
  field.getBoundingClientRect() // without a place in the page it has no calendar
  field.style.display = display
  const { x, y, width, height } = field.getBoundingClientRect()
  const { type, value, min, max, step } = field
  const place = { x: x * zoom, y: y * zoom, width: width * zoom, height: height * zoom }
  return { place, attributes: { type, value, min, max, step } }
}

/** Runs in the page, as text. */
function fillField(value: string): void {
  if (!pickedField) return
  pickedField.value = value
  pickedField.dispatchEvent(new Event('input', { bubbles: true }))
  pickedField.dispatchEvent(new Event('change', { bubbles: true }))
}
