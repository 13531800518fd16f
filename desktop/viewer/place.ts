import { randomBytes } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'

/** Where the viewer is served: on this machine only, under a path that nobody can guess. */
export interface Place {
  port: number
  key: string
}

/** Kept, so that an open viewer finds the application again after a new start. */
export const placeFile = (dataFolder: string): string => join(dataFolder, 'viewer.json')

export const addressOf = ({ port, key }: Place): string => `http://127.0.0.1:${port}/${key}`

export const hasViewer = (): boolean => process.env.DESKTOP_VIEWER !== 'off'

export const tellAddress = (address: string): void => console.log(`The window is shown at ${address}`)

export function readPlace(dataFolder: string): Place {
  try {
    const { port, key } = JSON.parse(readFileSync(placeFile(dataFolder), 'utf8')) as Place
    if (Number.isInteger(port) && port > 0 && port < 65_536 && /^[\da-f]{32}$/.test(key)) return { port, key }
  } catch {
    // the first start, or a damaged file
  }
  return { port: 0, key: randomBytes(16).toString('hex') }
}
