import { join } from 'node:path'
import { app } from '../app/app'
import { attendBoxes } from '../system/dialog'
import { serveViewer } from './server'
import { Spectator } from './spectator'

/** Shows the application in any browser, and answers the address. */
export function openViewer(): Promise<string> {
  attendBoxes()
  return serveViewer(join(app.getPath('sessionData'), 'viewer.json'), (connection) => new Spectator(connection))
}
