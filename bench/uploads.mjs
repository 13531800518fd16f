// The part of npm run bench that uploads files from the composer.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync, truncateSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import react from '@vitejs/plugin-react'
import { chromium } from 'playwright'
import { build } from 'vite'
import { build as buildProgram, dist, installChromium } from '../scripts/prepare.mjs'
import { tasksOf } from './trace.mjs'
import { weigh } from './weigh.mjs'

const MEGABYTE = 1024 * 1024
const FILES = 100

export async function startService() {
  buildProgram()
  const service = spawn(process.execPath, [join(dist, 'service/index.cjs'), '--port', '0'])
  const [greeting] = await once(service.stdout, 'data')
  return { service, origin: /http:\S+/.exec(String(greeting))[0] }
}

async function signIn(context, origin) {
  const headers = { 'Content-Type': 'application/json' }
  const body = JSON.stringify({ account: '13800138000' })
  const answer = await (await fetch(`${origin}/control/sessions`, { method: 'POST', headers, body })).json()
  const { ssoSessionId, account_id } = answer.data
  // as the host does
  await context.setExtraHTTPHeaders({ Cookie: `ssoSessionId=${ssoSessionId}; account_id=${account_id}` })
}

async function add(page, files) {
  await page.getByRole('button', { name: '更多操作' }).click()
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    page.getByRole('button', { name: '添加文件' }).click(),
  ])
  await chooser.setFiles(files)
}

/** The most that a large upload adds to the browser's memory. */
async function weighUpload(browser, page, film) {
  const session = await browser.newBrowserCDPSession()
  await page.waitForTimeout(2_000)
  const before = await weigh(session)
  let most = before
  await add(page, [film])
  // the service works on films after their upload
  for (const sent = page.getByText('解析中').first(); !(await sent.isVisible());)
    most = Math.max(most, await weigh(session))
  await page.getByRole('button', { name: /^移除/ }).click()
  return most - before
}

export async function measureUploads() {
  const folder = mkdtempSync(join(tmpdir(), 'bench-uploads-'))
  const film = join(folder, 'film.mp4')
  writeFileSync(film, '')
  truncateSync(film, 200 * MEGABYTE)
  const notes = Array.from({ length: FILES }, (_, index) => join(folder, `note-${index}.txt`))
  for (const note of notes) writeFileSync(note, 'A few words. '.repeat(800))

  const built = join(folder, 'page')
  await build({
    root: 'bench/uploads',
    base: './',
    logLevel: 'warn',
    plugins: [react()],
    build: { outDir: built, target: 'chrome140', modulePreload: { polyfill: false }, chunkSizeWarningLimit: 2000 },
  })
  const { service, origin } = await startService()
  const browser = await chromium.launch({
    executablePath: installChromium(),
    args: ['--allow-file-access-from-files'],
  })
  const context = await browser.newContext()
  await signIn(context, origin)
  const page = await context.newPage()
  page.on('pageerror', (error) => console.error(error))
  await page.goto(`${pathToFileURL(join(built, 'index.html')).href}#${origin}`)
  const weight = process.platform === 'linux' ? await weighUpload(browser, page, film) : undefined

  await browser.startTracing(page, { categories: ['toplevel'] })
  await add(page, notes)
  await page.waitForFunction((count) => {
    const [list] = document.querySelectorAll('[data-composer-attachments]')
    return list?.childElementCount === count && !list.querySelector('[data-state]')
  }, FILES)
  const longestTask = Math.max(...tasksOf(String(await browser.stopTracing())))

  await browser.close()
  service.kill()
  rmSync(folder, { recursive: true, force: true })
  return [
    [
      'Memory that a file of 200 MB takes',
      weight === undefined ? 'unknown' : `${weight.toFixed(0)} MB`,
      weight === undefined ? '' : weight <= 50,
    ],
    [`Longest task while ${FILES} files upload`, `${longestTask.toFixed(0)} ms`, longestTask <= 50],
  ]
}
