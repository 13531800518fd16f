/**
 * Chromium takes longer to come up than everything else at the start: `startEarly` has it begin before the host is even
 * loaded. A bundle of its own, which `npm start` loads first and the stand-in asks later.
 */
import { spawn, type ChildProcess } from 'node:child_process'
import { Paths } from './app/paths'
import { appName, userAgent } from './app/userAgent'
import { chromiumFlags, type ChromiumOptions } from './chromium/flags'
import { chromiumOptions } from './chromium/options'
import { isFolderInUse } from './chromium/folderInUse'

interface Started {
  child: ChildProcess
  command: string
}

let early: Started | undefined

export function launch({ program, environment }: ChromiumOptions, flags: string[]): ChildProcess {
  return spawn(program, flags, {
    env: environment,
    stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'],
    // a group of its own: Ctrl+C reaches the host only, which then ends Chromium in order
    detached: process.platform !== 'win32',
  })
}

const commandOf = (program: string, flags: string[]): string => JSON.stringify([program, flags])

/** Starts Chromium as the host will most likely want it. */
export function startEarly(): void {
  if (early) return
  try {
    const options = chromiumOptions(new Paths(() => appName).get('sessionData'), userAgent)
    // another start of the application runs: this one will only call it
    if (isFolderInUse(options.folder)) return
    const flags = chromiumFlags(options)
    const child = launch(options, flags)
    child.on('error', () => (early = undefined))
    child.on('exit', () => (early = undefined))
    early = { child, command: commandOf(options.program, flags) }
    process.on('exit', endEarly)
  } catch {
    // the host meets the same obstacle in a moment, and tells it
  }
}

/** Ends it unless the host has taken it. */
export function endEarly(): void {
  early?.child.kill('SIGKILL')
  early = undefined
}

/** The Chromium that runs already, if it is what the host wants. */
export function takeEarly(options: ChromiumOptions): ChildProcess | undefined {
  const isWanted = early?.command === commandOf(options.program, chromiumFlags(options))
  const child = isWanted ? early?.child : undefined
  if (child) early = undefined
  else endEarly()
  return child
}
