import { spawn, type ChildProcess } from 'node:child_process'
import { existsSync, readlinkSync } from 'node:fs'
import { createServer } from 'node:net'
import { delimiter, join } from 'node:path'
import type { Readable, Writable } from 'node:stream'
import { Obstacle } from '../obstacle'
import { Connection } from './connection'
import { chromiumFlags, type ChromiumOptions } from './flags'

/** Chromium's exit code while another one still holds the data folder. */
const FOLDER_IN_USE = 21
const RETRIES = 40
const MILLISECONDS_TO_END = 3000

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']
const PLACES = [
  '/usr/bin/chromium',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
]

export function findChromium(): string {
  const named = process.env.CHROMIUM
  if (named) {
    if (existsSync(named)) return named
    throw new Obstacle(`The environment variable CHROMIUM names ${named}, but no such file exists.`)
  }
  const onPath = (process.env.PATH ?? '').split(delimiter).flatMap((folder) => NAMES.map((name) => join(folder, name)))
  const found = [...onPath, ...PLACES].find((file) => existsSync(file))
  if (found) return found
  throw new Obstacle('Chromium is missing. Install it, or name its program in the environment variable CHROMIUM.')
}

export interface RunningChromium {
  connection: Connection
  /** What tools connect to; only with a debugging port. */
  debuggingAddress: string
  process: ChildProcess
}

export async function startChromium(options: ChromiumOptions): Promise<RunningChromium> {
  if (options.debuggingPort) await requireFreePort(options.debuggingPort)
  await letFormerOneEnd(options.folder)
  for (let attempt = 0; ; attempt++) {
    const started = await startOnce(options)
    if (typeof started !== 'number') return started
    // right after a hard end of the host, its Chromium needs a moment to notice
    if (started !== FOLDER_IN_USE || attempt === RETRIES)
      throw new Obstacle(
        started === FOLDER_IN_USE
          ? `Another program uses the data folder ${options.folder}. End it, or choose another folder with --user-data-dir=FOLDER.`
          : `Chromium (${options.program}) ended right after its start, with code ${started}. Start it by hand to see why.`,
      )
    await new Promise((resolve) => setTimeout(resolve, 250))
  }
}

/**
 * After a hard end of the host its Chromium still writes its data down. A new one would find the folder in use, and ask
 * the old one for many seconds.
 */
async function letFormerOneEnd(folder: string): Promise<void> {
  for (let attempt = 0; attempt < RETRIES && isInUse(folder); attempt++)
    await new Promise((resolve) => setTimeout(resolve, 100))
}

/** Chromium's lock is a link to "computer-process". */
function isInUse(folder: string): boolean {
  try {
    process.kill(Number(readlinkSync(join(folder, 'SingletonLock')).split('-').at(-1)), 0)
    return true
  } catch {
    return false
  }
}

/** Answers the exit code when Chromium ends before it is ready. */
async function startOnce(options: ChromiumOptions): Promise<RunningChromium | number> {
  const child = spawn(options.program, chromiumFlags(options), {
    stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'],
    // a group of its own: Ctrl+C reaches the host only, which then ends Chromium in order
    detached: process.platform !== 'win32',
  })
  const connection = new Connection(child.stdio[3] as Writable, child.stdio[4] as Readable)
  const ended = new Promise<number>((resolve, reject) => {
    child.once('exit', (code) => resolve(code ?? -1))
    child.once('error', (error) => reject(new Obstacle(`Chromium could not be started: ${error.message}`)))
  })
  void ended.then(
    () => connection.close(),
    () => connection.close(),
  )
  const address = debuggingAddress(child.stderr as Readable)
  const ready = connection
    .send('Browser.getVersion')
    .then(async () => (options.debuggingPort === undefined ? '' : await address))
    .then((debuggingAddress) => ({ connection, debuggingAddress, process: child }))
  return Promise.race([ended, ready.catch(() => ended)])
}

function debuggingAddress(output: Readable): Promise<string> {
  return new Promise((resolve) => {
    let text = ''
    output.on('data', (data) => {
      text = `${text}${data}`.slice(-4000)
      const [, host] = /DevTools listening on ws:\/\/([^/]+)/.exec(text) ?? []
      if (host) resolve(`http://${host}`)
    })
  })
}

function requireFreePort(port: number): Promise<void> {
  return new Promise((resolve, reject) => {
    const probe = createServer()
    probe.once('error', () =>
      reject(
        new Obstacle(
          `Port ${port} of --remote-debugging-port is taken. Choose another one, or end the program that uses it.`,
        ),
      ),
    )
    probe.listen(port, '127.0.0.1', () => probe.close(() => resolve()))
  })
}

/** Lets Chromium write its data, and ends it by force when that takes too long. */
export async function endChromium({ connection, process }: RunningChromium): Promise<void> {
  if (process.exitCode !== null || process.signalCode !== null) return
  const ended = new Promise((resolve) => process.once('exit', resolve))
  connection.send('Browser.close').catch(() => {})
  const timer = setTimeout(() => process.kill('SIGKILL'), MILLISECONDS_TO_END)
  await ended
  clearTimeout(timer)
}
