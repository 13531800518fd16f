/*
 * Looks for a Chromium or Chrome program and answers its path, or throws an `Obstacle` that tells
 * the person what to do. The variable CHROMIUM outranks the search; without it, the folders of
 * PATH come before the fixed places.
 */
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { Obstacle } from '../obstacle'

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']
const PLACES = [
  '/usr/bin/chromium',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
]

export function findChromium(): string {
  const named = process.env.CHROMIUM
  // An empty CHROMIUM counts as unset. A wrong path ends the search here and doesn't fall back to
  // another browser.
  if (named) {
    if (existsSync(named)) return named
    throw new Obstacle(`The environment variable CHROMIUM names ${named}, but no such file exists.`)
  }
  // Folders outrank names: `google-chrome` in the first folder wins over `chromium` in the second.
  const onPath = (process.env.PATH ?? '').split(delimiter).flatMap((folder) => NAMES.map((name) => join(folder, name)))
  const found = [...onPath, ...PLACES].find((file) => existsSync(file))
  if (found) return found
  throw new Obstacle('Chromium is missing. Install it, or name its program in the environment variable CHROMIUM.')
}
