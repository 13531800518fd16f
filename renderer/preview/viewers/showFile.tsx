/** For tests: files made of what stands in them, and the view that shows them. */
import { CFB } from '@e965/xlsx'
import JSZip from 'jszip'
import { onTestFinished } from 'vitest'
import { cdp, commands, page, userEvent } from 'vitest/browser'
import { showForTest } from '../../shell/showForTest'
import { FileView } from '../FileView'

export const sample = (name: string): string => `${location.origin}/service/files/samples/${name}`
/**
 * The address stays valid as long as the page does, since nothing here revokes it.
 */
export const text = (content: BlobPart): string => URL.createObjectURL(new Blob([content]))

export async function show(ext: string, address: string): Promise<void> {
  await page.viewport(700, 800)
  showForTest(
    <div style={{ height: 760 }}>
      <FileView file={{ name: `a.${ext}`, ext, downloadUrl: address }} />
    </div>,
  )
}

/** An office file of these parts. */
export async function pack(parts: Record<string, string | Blob>): Promise<string> {
  const archive = new JSZip()
  for (const [path, content] of Object.entries(parts)) archive.file(path, content)
  return URL.createObjectURL(await archive.generateAsync({ type: 'blob' }))
}

/**
 * Ids count from r0 in the order of the targets: for two targets, the second is r1. Targets go in
 * unescaped, so an ampersand must already be written as an entity.
 */
export const relations = (...targets: string[]): string =>
  `<Relationships>${targets.map((target, index) => `<Relationship Id="r${index}" Target="${target}"/>`).join('')}</Relationships>`

/** A file of the older kind: a container with these parts. */
export function container(...names: string[]): string {
  const file: unknown = CFB.utils.cfb_new()
  // Every part holds 5000 zero bytes, so parts differ by name only.
  for (const name of names) CFB.utils.cfb_add(file, name, new Uint8Array(5000))
  return text(CFB.write(file, { type: 'array' }) as BlobPart)
}

/**
 * Shared by all tests of a module: repeated copies within one test take the clipboard once, and
 * the end of that test resets it for the next.
 */
let hasClipboard = false

/** Presses Ctrl+C. What is copied stays until the test ends. */
export async function copy(): Promise<void> {
  if (!hasClipboard) {
    await commands.takeClipboard()
    hasClipboard = true
    onTestFinished(() => {
      hasClipboard = false
      return commands.returnClipboard()
    })
  }
  await userEvent.keyboard('{Control>}c{/Control}')
}

/** What other programs get from the clipboard. */
export async function paste(): Promise<{ text: string; rows: string[][] }> {
  const field = document.body.appendChild(document.createElement('textarea'))
  field.focus()
  // The listener must be there before the keys are pressed, or the event would be missed.
  const pasted = new Promise<DataTransfer>((resolve) =>
    field.addEventListener('paste', ({ clipboardData }) => resolve(clipboardData!), { once: true }),
  )
  // Clipboard data can be read only while the event is being handled. This step runs right after
  // the listener; reading after the key press has been awaited would give empty texts.
  const taken = pasted.then((data) => ({ text: data.getData('text/plain'), html: data.getData('text/html') }))
  await userEvent.keyboard('{Control>}v{/Control}')
  field.remove()
  const { text, html } = await taken
  const { rows } = new DOMParser().parseFromString(html, 'text/html').querySelector('table') ?? { rows: [] }
  return { text, rows: Array.from(rows, ({ cells }) => Array.from(cells, ({ textContent }) => textContent)) }
}

export type Point = [x: number, y: number]

/** Presses at the first point, lets go at the last. @param clicks two for a double click that isn't let go */
export async function drag(points: Point[], lastStep?: () => Promise<unknown>, clicks = 1): Promise<void> {
  // The browser wants points of the outermost page, while tests count within their frame, which
  // may be shown smaller. With the frame at left 40 and half its size, x 200 becomes 40 + 200 *
  // 0.5 = 140.
  const frame = window.frameElement!.getBoundingClientRect()
  const scale = frame.width / window.innerWidth
  const send = (
    type: 'mouseMoved' | 'mousePressed' | 'mouseReleased',
    [x, y]: Point,
    buttons: number,
    clickCount = clicks,
  ) =>
    cdp().send('Input.dispatchMouseEvent', {
      type,
      x: frame.left + x * scale,
      y: frame.top + y * scale,
      button: 'left',
      buttons,
      clickCount,
    })
  await send('mouseMoved', points[0]!, 0)
  // For two clicks this sends one full click with count 1; the press below then carries count 2
  // and is held.
  for (let click = 1; click < clicks; click++) {
    await send('mousePressed', points[0]!, 1, click)
    await send('mouseReleased', points[0]!, 0, click)
  }
  await send('mousePressed', points[0]!, 1)
  for (const point of points.slice(1)) await send('mouseMoved', point, 1)
  // Runs while the button is still down, so a test can look at the unfinished drag.
  await lastStep?.()
  await send('mouseReleased', points.at(-1)!, 0)
}
/**
 * Measured when called, within the frame, as drag expects; scrolling afterwards makes the point
 * stale.
 */
export const middleOf = (element: Element): Point => {
  const { left, top, width, height } = element.getBoundingClientRect()
  return [left + width / 2, top + height / 2]
}
