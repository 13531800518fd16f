/** Changing the outline of a large deck: 40 chapters of ten pages. */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build } from '../scripts/prepare.mjs'
import { signIn, startWith, withPage } from './application.mjs'
import { tasksOf } from './trace.mjs'

/**
 * Builds a chapter and, by calling itself, its pages. Pages get a count of 0, which ends the
 * recursion: entry("3", 10) holds "3-0" to "3-9".
 */
const entry = (name, count = 0) => ({
  id: name,
  chapterTitle: `第 ${name} 项的标题`,
  chapterContents: Array.from({ length: count }, (_, index) => entry(`${name}-${index}`)),
})
/**
 * 40 chapters with ten pages each make 440 entries in the outline.
 */
const outline = { id: 1, title: '长演示', chapters: Array.from({ length: 40 }, (_, index) => entry(`${index}`, 10)) }

async function openOutline(desk) {
  const origin = await desk.evaluate(() => window.desktopConfiguration.serviceOrigin)
  // The prepared outline is left with the service under the path of the outline request. This has
  // to happen before the clicks below, which lead to that request.
  const fault = { path: 'zidezeze-longcontext/aiPpt/advanceCreateOutline', code: 0, data: outline }
  const headers = { 'Content-Type': 'application/json' }
  await fetch(`${origin}/control/faults`, { method: 'POST', headers, body: JSON.stringify(fault) })
  await desk.getByText('城市夜市调研').first().click()
  // The order matters: each button is awaited and clicked before the next is looked for.
  for (const name of ['生成PPT', '模板 1', '下一步']) await desk.getByRole('button', { name, exact: true }).click()
  await desk.getByRole('button', { name: '开始生成' }).waitFor()
}

/** Each gets ready and answers what is measured: finding things in the page is the test's own work. */
const uses = {
  async typing(desk) {
    await desk.getByRole('textbox', { name: '章节 二十, 正文 5' }).click()
    // The pause between characters lets the page handle each as an input of its own, as with a
    // person typing.
    return () => desk.keyboard.type('写得更清楚一些', { delay: 60 })
  },
  async 'dragging a page'(desk) {
    const handle = desk.getByRole('button', { name: '移动 章节 二十, 正文 5', exact: true })
    await handle.hover()
    const { x, y } = await handle.boundingBox()
    return async () => {
      await desk.mouse.down()
      // Goes down 160 pixels in 40 small steps, so the page has to follow a moving pointer and not
      // just a single jump.
      for (let step = 1; step <= 40; step++) await desk.mouse.move(x, y + step * 4)
      await desk.mouse.up()
    }
  },
  async 'moving a chapter by keys'(desk) {
    await desk.getByRole('button', { name: '移动 章节 二十', exact: true }).focus()
    return async () => {
      // The delay lies between pressing and releasing the key, so the five moves take at least 300
      // ms.
      for (let step = 0; step < 5; step++) await desk.keyboard.press('ArrowDown', { delay: 60 })
    }
  },
}

export async function measureSlides() {
  build()
  const folder = mkdtempSync(join(tmpdir(), 'bench-slides-'))
  const rows = []
  await withPage(startWith(folder), /#\/desk/, async (desk) => {
    await signIn(desk, {})
    await openOutline(desk)
    const browser = desk.context().browser()
    // The uses follow one another on the same outline, so the later ones find it as the earlier
    // ones left it.
    for (const [name, prepare] of Object.entries(uses)) {
      const use = await prepare(desk)
      // Lets the work caused by getting ready end before the trace begins.
      await desk.waitForTimeout(500)
      await browser.startTracing(desk, { categories: ['toplevel'] })
      await use()
      // Keeps recording a little longer, so that tasks set off by the last input are still in the
      // trace.
      await desk.waitForTimeout(200)
      // Judges the single longest task, not the sum, since one long block is what a person feels
      // as a halt. 50 ms still passes, 51 does not.
      const longest = Math.max(...tasksOf(String(await browser.stopTracing())))
      rows.push([`Longest task with 40 chapters of ten pages, ${name}`, `${longest.toFixed(0)} ms`, longest <= 50])
    }
  })
  rmSync(folder, { recursive: true, force: true })
  return rows
}
