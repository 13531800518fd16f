// The part of npm run bench that uploads files from the composer of the running application.
import { mkdtempSync, rmSync, truncateSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build } from '../scripts/prepare.mjs'
import { signIn, startWith, withPage } from './application.mjs'
import { tasksOf } from './trace.mjs'
import { weigh } from './weigh.mjs'

const MEGABYTE = 1024 * 1024
const FILES = 100

/** By Chromium's own command: Playwright refuses large files for a browser that it hasn't started. */
async function add(desk, files) {
  const session = await desk.context().newCDPSession(desk)
  await session.send('Page.enable')
  await session.send('Page.setInterceptFileChooserDialog', { enabled: true })
  const opened = new Promise((resolve) => session.once('Page.fileChooserOpened', resolve))
  await desk.getByRole('button', { name: '更多操作' }).click()
  await desk.getByRole('button', { name: '添加文件' }).click()
  const { backendNodeId } = await opened
  await session.send('DOM.setFileInputFiles', { files, backendNodeId })
  await session.detach()
}

/** Seconds until a large file is there, and the most that it adds to the memory of Chromium's processes meanwhile. */
async function uploadFilm(desk, film) {
  const session = await desk.context().browser().newBrowserCDPSession()
  const canWeigh = process.platform === 'linux'
  const before = canWeigh ? await weigh(session) : 0
  let most = before
  const begin = performance.now()
  await add(desk, [film])
  // the service works on films after their upload
  for (const sent = desk.getByText('解析中').first(); !(await sent.isVisible());)
    if (canWeigh) most = Math.max(most, await weigh(session))
  const seconds = (performance.now() - begin) / 1000
  await desk.getByRole('button', { name: /^移除/ }).click()
  return { seconds, weight: canWeigh ? most - before : undefined }
}

async function uploadNotes(desk, notes) {
  const browser = desk.context().browser()
  await browser.startTracing(desk, { categories: ['toplevel'] })
  await add(desk, notes)
  await desk.waitForFunction((count) => {
    const [list] = document.querySelectorAll('[data-composer-attachments]')
    return list?.childElementCount === count && !list.querySelector('[data-state]')
  }, FILES)
  return Math.max(...tasksOf(String(await browser.stopTracing())))
}

export async function measureUploads() {
  build()
  const folder = mkdtempSync(join(tmpdir(), 'bench-uploads-'))
  const film = join(folder, 'film.mp4')
  writeFileSync(film, '')
  truncateSync(film, 200 * MEGABYTE)
  const notes = Array.from({ length: FILES }, (_, index) => join(folder, `note-${index}.txt`))
  for (const note of notes) writeFileSync(note, 'A few words. '.repeat(800))

  const { seconds, weight, longestTask } = await withPage(startWith(join(folder, 'data')), /#\/desk/, async (desk) => {
    await signIn(desk)
    await desk.getByRole('radio', { name: '对话' }).click()
    await desk.waitForTimeout(3000) // what the desk still loads isn't meant
    return { ...(await uploadFilm(desk, film)), longestTask: await uploadNotes(desk, notes) }
  })
  rmSync(folder, { recursive: true, force: true })
  return [
    ['A file of 200 MB uploads in', `${seconds.toFixed(1)} s`, seconds <= 10],
    [
      'Memory that it takes',
      weight === undefined ? 'unknown' : `${weight.toFixed(0)} MB`,
      weight === undefined ? '' : weight <= 50,
    ],
    [`Longest task while ${FILES} files upload`, `${longestTask.toFixed(0)} ms`, longestTask <= 50],
  ]
}
