/**
 * The folder in which the service keeps what it remembers: all maps in one file, since they share objects, and each
 * stored file as a file. Without a folder everything ends with the process.
 */
import { existsSync, lstatSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { deserialize, serialize } from 'node:v8'
import { releaseLock, takeLock } from '../../desktop/app/ownerLock'
import { replaceFile } from '../../main/store/replaceFile'
import { type Memory, memory, remember } from './kept'
import { moveAddresses } from './moveAddresses'

/** To be raised when a stored type changes so that what was kept before can't be used any more. */
const FORMAT = 1
/** Between a change and its writing, in milliseconds. */
const PAUSE = 1_000
/** The largest part of its time that the service spends on writing: who has thousands of conversations waits longer. */
const SHARE = 0.05
/** How long the service before may take to write its last word, and others to let go of a file, in milliseconds. */
const PATIENCE = 2_000
const INTERVAL = 50

interface Written extends Memory {
  format: number
  /** Stored texts name files and pictures by the service's whole address. */
  port: number
}

let folder: string | undefined
let port = 0
let written: Buffer | undefined
let timer: NodeJS.Timeout | undefined
/** What the last writing took, in milliseconds. */
let duration = 0
let obstacle = ''

/** Where files are kept; undefined when they end with the process. */
export const keptFile = (name: string): string | undefined =>
  // the beginning keeps names like ".." harmless
  folder && join(folder, 'files', `file-${encodeURIComponent(name)}`)

/**
 * Reads what an earlier service has left. Answers false when another one uses the folder, which stays untouched then.
 * Throws when it can't be read: the next start may find all of it, so this service keeps nothing.
 */
export function openFolder(path: string, servicePort: number): boolean {
  mkdirSync(join(path, 'files'), { recursive: true, mode: 0o700 })
  const lock = join(path, 'owner.lock')
  const portFile = join(path, 'port')
  // its owner would still hold the port that stands there
  const isFree = existsSync(portFile) && Number(readFileSync(portFile, 'utf8')) === servicePort
  if (!patiently(() => takeLock(lock, isFree))) return false
  port = servicePort
  try {
    // where the next start looks for it
    writeFileSync(portFile, String(port), { mode: 0o600 })
    read(join(path, 'memory'))
  } catch (error) {
    releaseLock(lock)
    throw error
  }
  folder = path
  process.on('exit', () => {
    write()
    releaseLock(lock)
  })
  return true
}

/** Stands still until it has worked: whoever calls meanwhile must get its answer from what was kept. */
function patiently(work: () => boolean): boolean {
  const nothing = new Int32Array(new SharedArrayBuffer(4))
  for (const end = Date.now() + PATIENCE; !work(); Atomics.wait(nothing, 0, 0, INTERVAL))
    if (Date.now() > end) return false
  return true
}

/** A virus scanner may hold the file for a moment. */
function readPatiently(file: string): Buffer {
  let bytes: Buffer | undefined
  let obstacle: unknown
  patiently(() => {
    try {
      bytes = readFileSync(file)
      return true
    } catch (error) {
      obstacle = error
      return !['EACCES', 'EBUSY', 'EPERM'].includes((error as NodeJS.ErrnoException).code ?? '')
    }
  })
  if (!bytes) throw obstacle
  return bytes
}

function read(file: string) {
  if (!lstatSync(file, { throwIfNoEntry: false })) return
  const bytes = readPatiently(file)
  try {
    const former = deserialize(bytes) as Written
    if (former.format !== FORMAT) throw new Error(`it has the format ${former.format}, not ${FORMAT}`)
    remember(moveAddresses(former, former.port, port))
  } catch (error) {
    const aside = `${file}-${Date.now()}`
    renameSync(file, aside)
    console.error(`The local service begins anew. What it kept can't be read (${String(error)}) and lies in ${aside}`)
  }
}

/** To be called whenever something may have changed. */
export function keepSoon() {
  if (!folder || timer) return
  timer = setTimeout(write, Math.max(PAUSE, duration / SHARE)).unref()
}

/** Whole or not at all. */
function write() {
  clearTimeout(timer)
  timer = undefined
  if (!folder) return
  const begin = performance.now()
  try {
    const bytes = serialize({ ...memory(), format: FORMAT, port } satisfies Written)
    if (written?.equals(bytes)) return
    const file = join(folder, 'memory')
    writeFileSync(`${file}.part`, bytes, { mode: 0o600, flush: true })
    replaceFile(`${file}.part`, file)
    written = bytes
    obstacle = ''
  } catch (error) {
    if (obstacle !== String(error)) console.error('The local service can’t keep what it remembers:', error)
    obstacle = String(error)
  }
  duration = performance.now() - begin
}
