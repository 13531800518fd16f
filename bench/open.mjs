/**
 * How long a long conversation takes to open in the running application, against a short one: from the click until its
 * newest question is on the screen. The pointer comes a moment before; a slow press leaves more time to load.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build } from '../scripts/prepare.mjs'
import { signIn, startWith, withPage } from './application.mjs'
import { middle } from './middle.mjs'

const ROUNDS = 6
/** Milliseconds between the pointer's coming and its press: few users are faster. */
const COMES = 150
const PRESSES = { quick: 0, slow: 120 }
/** Each conversation is opened once: those seen before are there at once. */
const TURNS = Array.from({ length: ROUNDS * 4 }, (_, index) => (index % 2 === 0 ? 10 : 1000))

/** Runs in the page: its own clock has no way to go. */
async function open({ name, text, comes, press }) {
  const button = [...document.querySelectorAll('[aria-label="任务历史"] button')].find((one) =>
    one.textContent.startsWith(name),
  )
  const at = { bubbles: true, cancelable: true, button: 0, pointerId: 1, isPrimary: true }
  button.dispatchEvent(new PointerEvent('pointerover', at))
  await new Promise((resolve) => setTimeout(resolve, comes))
  button.dispatchEvent(new PointerEvent('pointerdown', at))
  if (press > 0) await new Promise((resolve) => setTimeout(resolve, press))
  const began = performance.now()
  button.click()
  const isThere = () => {
    const questions = [...document.querySelectorAll('#out-wrap [aria-label="提问"]')]
    const last = questions.at(-1)
    return last?.textContent.includes(text) && last.offsetHeight > 0
  }
  // a desk that nobody looks at gets no animation frames
  const { port1, port2 } = new MessageChannel()
  while (!isThere()) {
    await new Promise((resolve) => {
      port1.onmessage = resolve
      port2.postMessage(null)
    })
  }
  return performance.now() - began
}

export async function measureOpening() {
  build()
  const folder = mkdtempSync(join(tmpdir(), 'bench-open-'))
  const times = { quick: { 10: [], 1000: [] }, slow: { 10: [], 1000: [] } }
  await withPage(startWith(folder), /#\/desk/, async (desk) => {
    await signIn(desk, { conversations: TURNS.length, turns: TURNS })
    await desk.getByRole('region', { name: '任务历史' }).getByRole('button', { name: /^1\./ }).waitFor()
    for (const [index, turns] of TURNS.entries()) {
      const kind = index % 4 < 2 ? 'quick' : 'slow'
      const wish = { name: `${index + 1}.`, text: `第 ${turns} 问`, comes: COMES, press: PRESSES[kind] }
      times[kind][turns].push(await desk.evaluate(open, wish))
      await desk.waitForTimeout(600)
    }
  })
  rmSync(folder, { recursive: true, force: true })
  return Object.entries(times).flatMap(([press, lists]) => {
    const [short, long] = [middle(lists[10]), middle(lists[1000])]
    return [
      [`10 turns opened in the application, ${press} press`, `${short.toFixed(0)} ms`, ''],
      [`1,000 turns opened in the application, ${press} press`, `${long.toFixed(0)} ms`, long <= 1.2 * short],
    ]
  })
}
