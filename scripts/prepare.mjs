/**
 * What a fresh checkout lacks: packages, Chromium, fonts, a build. Runs on plain Node.js and does only what is
 * missing, so that it can stand before every command.
 */
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { hostname } from 'node:os'
import { delimiter, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { takeTurn } from './takeTurn.mjs'

export const root = fileURLToPath(new URL('..', import.meta.url))
export const dist = join(root, process.env.DIST || 'dist')

/** A failure that the user can mend: shown as a sentence, without a stack. */
export class Obstacle extends Error {}

/** Runs a command's main function; what stands in the way is told in plain words. */
export async function runCommand(main) {
  try {
    await main()
  } catch (error) {
    console.error(error instanceof Obstacle ? `\n${error.message}` : error)
    process.exit(1)
  }
}

const say = (text) => console.log(`• ${text}`)

function run(command, args, why) {
  // npm is a script on Windows, which only a shell can start
  const shell = process.platform === 'win32'
  const { status, error } = spawnSync(command, args, { cwd: root, stdio: ['ignore', 'inherit', 'inherit'], shell })
  if (error || status !== 0) throw new Obstacle(`${why} ("${command} ${args.join(' ')}" failed).`)
}

/** For whatever writes into the checkout or installs. The lock lies outside `node_modules`, which npm empties. */
export const alone = (work) => takeTurn(join(root, '.preparing'), work)

/** Runs the work unless the stamp says that it was done for the same input, and answers whether it was missing. */
function onceFor(stamp, input, work) {
  const fingerprint = createHash('sha256').update(input).digest('hex')
  const isDone = () => existsSync(stamp) && readFileSync(stamp, 'utf8') === fingerprint
  if (isDone()) return false
  alone(() => {
    if (isDone()) return
    rmSync(stamp, { force: true })
    work()
    writeFileSync(stamp, fingerprint) // last: work that failed is done again
  })
  return true
}

export function installPackages() {
  const lock = readFileSync(join(root, 'package-lock.json'))
  onceFor(join(root, 'node_modules/.installed'), lock, () => {
    say('Installing packages …')
    run(
      'npm',
      // the build needs them also where NODE_ENV says "production"
      ['ci', '--include=dev', '--no-audit', '--no-fund', '--loglevel=error'],
      'The packages could not be installed. Is the npm registry reachable?',
    )
  })
}

const CHROMIUM_NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']
const CHROMIUM_PLACES = [
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
  'C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe',
]
/** Debian's program itself: the script of that name on the PATH takes its time to start it. */
const DEBIAN_CHROMIUM = '/usr/lib/chromium/chromium'

function findChromium() {
  if (process.env.CHROMIUM) {
    if (existsSync(process.env.CHROMIUM)) return process.env.CHROMIUM
    throw new Obstacle(`CHROMIUM names ${process.env.CHROMIUM}, but no such file exists.`)
  }
  const folders = (process.env.PATH ?? '').split(delimiter)
  const onPath = folders.flatMap((folder) => CHROMIUM_NAMES.map((name) => join(folder, name)))
  return [DEBIAN_CHROMIUM, ...onPath, ...CHROMIUM_PLACES].find((file) => existsSync(file))
}

const hasCommand = (name) => spawnSync(name, ['--version'], { stdio: 'ignore' }).error === undefined

/** Whether somebody can be asked for a password: in the background of a terminal the question would wait for ever. */
function isInForeground() {
  const [, , group, , , foreground] = readFileSync('/proc/self/stat', 'utf8').split(') ').at(-1).split(' ')
  return group === foreground
}

/**
 * Installs some of Debian's packages; answers false on systems without them.
 * @param mayAsk for a password, if somebody is there
 */
function installFromDebian(names, mayAsk = true) {
  const isRoot = process.getuid?.() === 0
  if (process.platform !== 'linux' || !['apt-get', ...(isRoot ? [] : ['sudo'])].every(hasCommand)) return false
  const asRoot = isRoot ? [] : mayAsk && isInForeground() ? ['sudo'] : ['sudo', '-n']
  const all = names.join(' and ')
  say(`Installing ${all} …`)
  const apt = (...args) => {
    const [command, ...rest] = [...asRoot, 'apt-get', '-qq', ...args]
    run(command, rest, `${all} could not be installed`)
  }
  apt('update')
  apt('install', '--yes', '--no-install-recommends', ...names)
  return true
}

/** Answers Chromium's path; installs it where that is possible. */
export function installChromium() {
  const found = findChromium()
  if (found) return found
  if (!alone(() => findChromium() || installFromDebian(['chromium'])))
    throw new Obstacle('Chromium is missing. Install it, or name its program in the environment variable CHROMIUM.')
  return findChromium()
}

/** What texts need, how fontconfig names it, and Debian's package with it. */
const FONTS = [
  { signs: 'Chinese characters', pattern: ':lang=zh-cn', name: 'fonts-noto-cjk' },
  // ✅: fonts for plain text have some faces, but not this
  { signs: 'emoji', pattern: ':charset=2705', name: 'fonts-noto-color-emoji' },
]

function isInstalled({ pattern }) {
  const { error, stdout } = spawnSync('fc-list', [pattern], { encoding: 'utf8' })
  return error === undefined && stdout.trim() !== ''
}

/**
 * Sees to fonts with all signs of ordinary texts, once on each computer: Windows and macOS have them. What fails is tried
 * again on another day, as it may wait for a network each time, and nobody is asked for a password twice. Answers whether there
 * may be new fonts: a Chromium that runs already doesn't see them.
 */
export function installFonts() {
  if (process.platform !== 'linux') return false
  const attempt = join(root, 'node_modules/.font-attempt')
  const last = existsSync(attempt) ? readFileSync(attempt, 'utf8') : ''
  const today = new Date().toDateString()
  if (last.startsWith(today)) return false
  try {
    return onceFor(join(root, 'node_modules/.font'), JSON.stringify([hostname(), FONTS]), () => {
      const missing = FONTS.filter((font) => !isInstalled(font))
      if (missing.length === 0) return
      const wasAsked = last.endsWith('asked')
      // noted first: who ends the command at the question has answered it
      writeFileSync(attempt, wasAsked || isInForeground() ? `${today}, asked` : today)
      const names = missing.map(({ name }) => name)
      if (!installFromDebian(names, !wasAsked))
        for (const { signs, name } of missing)
          say(`There is no font with ${signs}: they may show as boxes. Install one, such as ${name}.`)
      rmSync(attempt)
    })
  } catch (error) {
    // readable boxes are no reason to stay away
    if (!(error instanceof Obstacle)) throw error
    say(`${error.message} Some signs may show as boxes.`)
    return false
  }
}

const SOURCES = ['main', 'bridge', 'renderer', 'shared', 'service', 'desktop', 'scripts']
const SOURCE_FILES = ['package-lock.json', 'vite.config.ts']

/** Each start waits for this: one question a file, and none about tests. */
function listSources(folder) {
  return readdirSync(folder, { withFileTypes: true }).flatMap((entry) => {
    const path = `${folder}/${entry.name}`
    if (entry.isDirectory()) return listSources(path)
    return /\.test\.\w+$/.test(path) ? [] : [path]
  })
}

function sourceState() {
  const files = SOURCES.flatMap((folder) => listSources(join(root, folder)))
  return [...SOURCE_FILES.map((file) => join(root, file)), ...files]
    .map((file) => {
      const { mtimeMs, size } = statSync(file)
      return `${file} ${mtimeMs} ${size}`
    })
    .join('\n')
}

/** Answers whether anything had changed. */
export function build() {
  mkdirSync(dist, { recursive: true })
  return onceFor(join(dist, '.built'), sourceState(), () => {
    say('Building …')
    run(process.execPath, ['scripts/build.mjs'], 'The build failed')
  })
}
