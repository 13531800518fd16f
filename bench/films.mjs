/** From the click on a film to its first frame, beside the same calls and room without the dialog. */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build as bundle } from 'vite'
import { build, root } from '../scripts/prepare.mjs'
import { signIn, startWith, withPage } from './application.mjs'
import { middle } from './middle.mjs'

/**
 * Rounds that count; the loop runs once more, and the times of round 0 are thrown away.
 */
const ROUNDS = 7

async function bundleBare() {
  // As an iife named films, the bundle is a single script that leaves its exports in one variable,
  // so the page can run it as text.
  const lib = { entry: 'bare.ts', formats: ['iife'], name: 'films' }
  const options = { write: false, target: 'chrome140', lib }
  const output = await bundle({ configFile: false, root: `${root}/bench/films`, logLevel: 'warn', build: options })
  return output[0].output[0].code
}

export async function measureFilms() {
  build()
  const script = await bundleBare()
  const folder = mkdtempSync(join(tmpdir(), 'bench-films-'))
  // The keys are also the names of the functions that bare.ts exports, and the page calls them by
  // these names.
  const times = { playBarely: [], playByClick: [] }
  await withPage(startWith(folder), /#\/desk/, async (desk) => {
    await signIn(desk, {})
    await desk.getByRole('radio', { name: '对话' }).click()
    const input = desk.getByRole('textbox', { name: '提问题，找答案' })
    await input.fill('拍一段')
    await input.press('Enter')
    await desk.getByRole('button', { name: '播放视频' }).waitFor()
    await desk.evaluate(`${script}; window.films = films`)
    // by turns, so that whatever else the machine does slows both; the first round only warms up
    for (let round = 0; round <= ROUNDS; round++)
      for (const way of Object.keys(times)) {
        const time = await desk.evaluate((name) => window.films[name](), way)
        if (round > 0) times[way].push(time)
        // playBarely leaves its room and removes its element itself; the click leaves a dialog
        // open, which must be gone before the next round looks for a video.
        if (way === 'playBarely') continue
        await desk.keyboard.press('Escape')
        await desk.getByRole('dialog').waitFor({ state: 'hidden' })
      }
  })
  rmSync(folder, { recursive: true, force: true })
  // With bare at 500 ms, the click may take up to 650.
  const [bare, click] = [middle(times.playBarely), middle(times.playByClick)]
  return [
    ['Calls and room of a film to its first frame, bare', `${bare.toFixed(0)} ms`, ''],
    ['The same by a click on the film', `${click.toFixed(0)} ms`, click <= 1.3 * bare],
  ]
}
