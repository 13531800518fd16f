import { app } from '../app/app'
import { attendBoxes } from '../system/dialog'
import { serveViewer } from './server'
import { Spectator } from './spectator'

/** Shows the application in any browser, and answers the address. */
export function openViewer(): Promise<string> {
  attendBoxes()
  return serveViewer(app.getPath('sessionData'), (connection) => new Spectator(connection))
}
