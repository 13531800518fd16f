import type { ChildProcess } from 'node:child_process'
import type { Readable, Writable } from 'node:stream'
import { launch, takeEarly } from '../early'
import { Obstacle } from '../obstacle'
import { Connection } from './connection'
import { chromiumFlags, type ChromiumOptions } from './flags'
import { isFolderInUse } from './folderInUse'

/** Chromium's exit code while another one still holds the data folder. */
const FOLDER_IN_USE = 21
const RETRIES = 40
const MILLISECONDS_TO_END = 3000

export interface RunningChromium {
  connection: Connection
  /** What tools connect to; only with a debugging port. */
  debuggingAddress: string
  process: ChildProcess
}

export async function startChromium(options: ChromiumOptions): Promise<RunningChromium> {
  const early = takeEarly(options)
  if (!early) await letFormerOneEnd(options.folder)
  for (let attempt = 0; ; attempt++) {
    const child = (attempt === 0 && early) || launch(options, chromiumFlags(options))
    const started = await whenReady(child, options.debuggingPort)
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
  for (let attempt = 0; attempt < RETRIES && isFolderInUse(folder); attempt++)
    await new Promise((resolve) => setTimeout(resolve, 100))
}

/** Answers the exit code when Chromium ends before it is ready. */
async function whenReady(child: ChildProcess, debuggingPort?: number): Promise<RunningChromium | number> {
  const connection = new Connection(child.stdio[3] as Writable, child.stdio[4] as Readable)
  const ended = new Promise<number>((resolve, reject) => {
    child.once('exit', (code) => resolve(code ?? -1))
    child.once('error', (error) => reject(new Obstacle(`Chromium could not be started: ${error.message}`)))
  })
  void ended.then(
    () => connection.close(),
    () => connection.close(),
  )
  const output = child.stderr as Readable
  const ready = Promise.all([
    connection.send('Browser.getVersion'),
    debuggingPort === undefined ? '' : debuggingAddress(output, debuggingPort),
  ]).then(([, debuggingAddress]) => ({ connection, debuggingAddress, process: child }))
  output.resume()
  return Promise.race([ended, ready.catch((error) => (error instanceof Obstacle ? Promise.reject(error) : ended))])
}

/** Chromium goes on without the wanted port when it is taken; whoever asked for it would look in vain. */
function debuggingAddress(output: Readable, port: number): Promise<string> {
  return new Promise((resolve, reject) => {
    let text = ''
    output.on('data', (data) => {
      text = `${text}${data}`.slice(-4000)
      const [, host] = /DevTools listening on ws:\/\/([^/]+)/.exec(text) ?? []
      if (/bind\(\) failed/.test(text))
        reject(
          new Obstacle(
            `Port ${port} of --remote-debugging-port is taken. Choose another one, or end the program that uses it.`,
          ),
        )
      else if (host) resolve(`http://${host}`)
    })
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
