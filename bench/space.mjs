// The part of npm run bench that opens a personal space with many files in the running application.
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build } from '../scripts/prepare.mjs'
import { signIn, startWith, withPage } from './application.mjs'
import { tasksOf } from './trace.mjs'

const FILES = 1000
const ROUNDS = 3

/** Answers how many files the list shows. */
function scrollOn() {
  const list = document.querySelector('section[aria-label="全部文件"]')
  list.scrollTo(0, 1e6)
  return list.getElementsByTagName('li').length
}

/** Milliseconds of the longest task while the space opens for the first time, and while the user scrolls to its end. */
async function openOnce() {
  const folder = mkdtempSync(join(tmpdir(), 'bench-space-'))
  const tasks = await withPage(startWith(folder), /#\/desk/, async (desk) => {
    await signIn(desk, { spaceFiles: FILES })
    await desk.waitForTimeout(2000) // what the desk still loads isn't meant
    const browser = desk.context().browser()
    const longest = async (act) => {
      await browser.startTracing(desk, { categories: ['toplevel'] })
      await act()
      return Math.max(...tasksOf(String(await browser.stopTracing())))
    }
    const opening = await longest(async () => {
      await desk.getByRole('button', { name: 'Ondrel空间' }).click()
      await desk.getByText(/^40 /).waitFor()
    })
    const scrolling = await longest(async () => {
      while ((await desk.evaluate(scrollOn)) < FILES) await desk.waitForTimeout(50)
    })
    return { opening, scrolling }
  })
  rmSync(folder, { recursive: true, force: true })
  return tasks
}

export async function measureSpace() {
  build()
  const rounds = []
  for (let round = 0; round < ROUNDS; round++) rounds.push(await openOnce())
  // the least, since whatever else the machine does only adds to it
  const least = (what) => Math.min(...rounds.map((round) => round[what]))
  return [
    [`Longest task while a space of ${FILES} files opens`, `${least('opening').toFixed(0)} ms`, least('opening') <= 50],
    ['The same while one scrolls to its end', `${least('scrolling').toFixed(0)} ms`, least('scrolling') <= 50],
  ]
}
