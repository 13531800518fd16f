/**
 * npm start. Chromium takes longest to come up: it begins before the modules of `start.mjs` are loaded, if the last start
 * ran on the stand-in. `start.mjs` goes on with it, or ends it.
 */
const { existsSync, readFileSync } = require('node:fs')
const path = require('node:path')
const { takeSwitches } = require('./switches.cjs')

takeSwitches(process.argv, process.env)
const dist = path.join(__dirname, '..', process.env.DIST || 'dist')
const early = path.join(dist, 'desktop/early.cjs')
const note = path.join(dist, '.chromium')

function begin() {
  if (!existsSync(early) || !existsSync(note)) return
  const chromium = process.env.CHROMIUM || readFileSync(note, 'utf8')
  if (!existsSync(chromium)) return
  process.env.CHROMIUM = chromium
  process.argv[1] = path.join(dist, 'main/index.cjs')
  require(early).startEarly()
}

begin()
void import('./start.mjs')
