/** How soon the history shows few and many conversations, and how long a keystroke in its search holds the page up. */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build } from '../scripts/prepare.mjs'
import { signIn, startWith, withPage } from './application.mjs'
import { middle } from './middle.mjs'

const ROUNDS = 9
const KEY_ROUNDS = 5
const FEW = 10
const MANY = 5000

/** Runs in the page: milliseconds from the click until entries stand there. Leaves the history again. */
async function open() {
  const button = [...document.querySelectorAll('button')].find((one) => one.textContent.includes('全部历史'))
  const began = performance.now()
  button.click()
  const { port1, port2 } = new MessageChannel()
  while (!document.querySelector('[aria-label="历史对话"] li')?.offsetHeight) {
    await new Promise((resolve) => {
      port1.onmessage = resolve
      port2.postMessage(null)
    })
  }
  const time = performance.now() - began
  await new Promise((resolve) => setTimeout(resolve, 500))
  button.click()
  await new Promise((resolve) => setTimeout(resolve, 100))
  return time
}

/** Runs in the page: the longest pause after each of some keystrokes, until the list has followed. */
async function type() {
  const button = [...document.querySelectorAll('button')].find((one) => one.textContent.includes('全部历史'))
  button.click()
  await new Promise((resolve) => setTimeout(resolve, 1500))
  const input = document.querySelector('input[aria-label="搜索对话"]')
  const { port1, port2 } = new MessageChannel()
  const pauses = []
  for (const text of ['1', '10', '100', '10', '1', '', '猫', '']) {
    const began = performance.now()
    let last = began
    let longest = 0
    Reflect.set(HTMLInputElement.prototype, 'value', text, input) // React would overlook a plain assignment
    input.dispatchEvent(new InputEvent('input', { bubbles: true }))
    while (performance.now() - began < 500) {
      await new Promise((resolve) => {
        port1.onmessage = resolve
        port2.postMessage(null)
      })
      longest = Math.max(longest, performance.now() - last)
      last = performance.now()
    }
    pauses.push(longest)
  }
  button.click()
  return pauses
}

async function withHistory(conversations, look) {
  const folder = mkdtempSync(join(tmpdir(), 'bench-history-'))
  await withPage(startWith(folder), /#\/desk/, async (desk) => {
    await signIn(desk, { conversations })
    await desk.getByRole('region', { name: '任务历史' }).getByRole('button').first().waitFor()
    await look(desk)
  })
  rmSync(folder, { recursive: true, force: true })
}

/** Rows of the report. Both applications run side by side and by turns, so that whatever else the machine does slows both. */
export async function measureHistory() {
  build()
  const times = { few: [], many: [] }
  const keys = []
  await withHistory(FEW, (few) =>
    withHistory(MANY, async (many) => {
      for (let round = 0; round < ROUNDS; round++) {
        times.few.push(await few.evaluate(open))
        times.many.push(await many.evaluate(open))
      }
      for (let round = 0; round < KEY_ROUNDS; round++) keys.push(await many.evaluate(type))
    }),
  )
  const [few, many] = [times.few, times.many].map(middle)
  // whatever else the machine does holds up another key each round
  const key = Math.max(...keys[0].map((_, index) => middle(keys.map((pauses) => pauses[index]))))
  return [
    ['History of 10 conversations shown', `${few.toFixed(0)} ms`, ''],
    ['History of 5,000 conversations shown', `${many.toFixed(0)} ms`, many <= 1.5 * few],
    ['Slowest keystroke in its search', `${key.toFixed(0)} ms`, key <= 50],
  ]
}
