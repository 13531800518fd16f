/*
 * Finds the folder of the application's data, from the command line or else from the system's
 * usual place and the product name in package.json.
 */
import { readFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { join, resolve } from 'node:path'
import { root } from './prepare.mjs'

const SWITCH = '--user-data-dir='

/** Where the application keeps its data, as the desktop shell finds it. */
export function dataFolder(switches) {
  // The last switch wins; one with nothing after the equals sign counts as not given.
  const given = switches.findLast((text) => text.startsWith(SWITCH))?.slice(SWITCH.length)
  if (given) return resolve(given)
  const { productName } = JSON.parse(readFileSync(join(root, 'package.json'), 'utf8'))
  return join(applicationData(), productName)
}

function applicationData() {
  if (process.platform === 'win32') return process.env.APPDATA
  if (process.platform === 'darwin') return join(homedir(), 'Library/Application Support')
  return process.env.XDG_CONFIG_HOME ?? join(homedir(), '.config')
}
