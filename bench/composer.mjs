/**
 * The chat's composer as a person meets it: how soon the service has a question after Enter, and how soon after the click
 * on "对话" it takes typing, against a chat page without cards and panes below it.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build } from '../scripts/prepare.mjs'
import { signIn, startWith, withPage } from './application.mjs'
import { buildWithoutComponent } from './buildWithout.mjs'
import { middle } from './middle.mjs'

const ROUNDS = 11
const QUESTIONS = 5
/** Of the answers' own speed: nobody waits for them here. */
const SPEED = 100

/** Runs in the page: from the click until the new composer has the focus. */
async function open() {
  // The browser gets this function as source text, so it can use nothing from the module around
  // it.
  const modes = [...document.querySelectorAll('[role=radiogroup] [role=radio]')]
  const button = (label) => modes.find((one) => one.textContent === label)
  const { port1, port2 } = new MessageChannel()
  // Looks again after each message to itself. That lets the page work in between and is finer than
  // nested timers, which browsers hold to at least 4 ms.
  const until = async (isThere) => {
    while (!isThere())
      await new Promise((resolve) => {
        port1.onmessage = resolve
        port2.postMessage(null)
      })
  }
  // Leaves the chat first, so that the click below really changes the mode. The pause lets the
  // focus settle before it is noted.
  button('工作').click()
  await new Promise((resolve) => setTimeout(resolve, 300))
  const before = document.activeElement
  const began = performance.now()
  button('对话').click()
  // A field that had the focus before the click doesn't count, nor does a new focus on something
  // that takes no typing.
  await until(() => document.activeElement !== before && document.activeElement?.matches('textarea, [contenteditable]'))
  // Taken before the last pause, which only lets the page come to rest.
  const time = performance.now() - began
  await new Promise((resolve) => setTimeout(resolve, 300))
  return time
}

async function measureOpening(folder) {
  const { DIST, remove } = await buildWithoutComponent(
    'beginnings',
    'renderer/chat/welcome/Beginnings.tsx',
    'Beginnings',
  )
  const times = { whole: [], without: [] }
  // Each application has its own folder of user data, so both can run at the same time.
  const start = (name, look, environment) => withPage(startWith(join(folder, name)), /#\/desk/, look, environment)
  await start('whole', async (whole) => {
    await signIn(whole, {})
    await start(
      'without',
      async (without) => {
        await signIn(without, {})
        await whole.waitForTimeout(5000) // what the start puts off
        // Twelve rounds, of which eleven count. Taking turns lets whatever slows the machine fall
        // on both.
        for (let round = 0; round <= ROUNDS; round++)
          for (const [name, desk] of Object.entries({ whole, without })) {
            const time = await desk.evaluate(open)
            if (round > 0) times[name].push(time) // the first one loads the page
          }
      },
      { DIST },
    )
  })
  // Only now have both applications ended, so nothing runs from the copy any more.
  remove()
  return times
}

/** From the key until the service has the question, in milliseconds. */
async function ask(desk, origin, question) {
  // Needs the focus in the composer, where `open` or the question before has left it.
  await desk.locator('textarea:focus').fill(question)
  // The page notes the time at the key itself, so the way from this script to the browser isn't
  // counted. It is the time of day, because the service's `at` is compared with it.
  await desk.evaluate(() =>
    window.addEventListener('keydown', () => (window.pressed = Date.now()), { capture: true, once: true }),
  )
  await desk.waitForTimeout(300)
  await desk.keyboard.press('Enter')
  for (;;) {
    const { data } = await (await fetch(`${origin}/control/requests`)).json()
    // Found by its text, so each question must be worded differently.
    const request = data.find(({ fields }) => JSON.stringify(fields).includes(question))
    // The service's own time counts, not the moment of finding it: a key at 0 ms and a request at
    // 30 give 30, even if this loop sees it at 80.
    if (request) return Date.parse(request.at) - (await desk.evaluate(() => window.pressed))
    await desk.waitForTimeout(50)
  }
}

async function measureAsking(folder) {
  const times = { new: [], existing: [] }
  await withPage(startWith(folder), /#\/desk/, async (desk) => {
    await signIn(desk, {})
    const origin = await desk.evaluate(() => window.desktopConfiguration.serviceOrigin)
    await fetch(`${origin}/control/speed?speed=${SPEED}`, { method: 'POST' })
    await desk.waitForTimeout(5000)
    // Round 0 is asked but not counted, which leaves five times of each kind.
    for (let index = 0; index <= QUESTIONS; index++) {
      await desk.evaluate(open)
      // The order matters: `open` leads to a new composer, "new" begins the conversation there and
      // "existing" goes on with it.
      for (const kind of ['new', 'existing']) {
        const time = await ask(desk, origin, `${kind} ${index}`)
        if (index > 0) times[kind].push(time)
        // The next question waits until this answer is over.
        await desk.getByRole('button', { name: '停止' }).waitFor({ state: 'detached' })
        await desk.waitForTimeout(500)
      }
    }
  })
  return times
}

export async function measureComposer() {
  build()
  const folder = mkdtempSync(join(tmpdir(), 'bench-composer-'))
  // The application for asking has ended before the two for opening start, so they don't slow each
  // other.
  const asked = await measureAsking(join(folder, 'asking'))
  const opened = await measureOpening(folder)
  rmSync(folder, { recursive: true, force: true })
  const [fresh, existing] = [middle(asked.new), middle(asked.existing)]
  const [whole, without] = [middle(opened.whole), middle(opened.without)]
  // Whole milliseconds already, as both times come from dates. The opening may take a tenth longer
  // than without cards: against 100 ms, up to 110 pass.
  return [
    ['Enter to the request at the service, new conversation', `${fresh} ms`, fresh < 50],
    ['Enter to the request at the service, existing one', `${existing} ms`, existing < 50],
    ['Click on "对话" to a composer that takes typing', `${whole.toFixed(0)} ms`, whole <= 1.1 * without],
    ['The same without cards and panes', `${without.toFixed(0)} ms`, ''],
  ]
}
