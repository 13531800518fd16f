import { EventEmitter } from 'node:events'
import { record } from '../record'
import { guarded } from '../shellObject'

/** Emits "address" and "path" for what the host wants a person to see in another program. */
export const openRequests = new EventEmitter()

function ask(kind: 'address' | 'path', name: string, target: string): void {
  record(name, target)
  openRequests.emit(kind, target)
}

/** No program is started: the machine may have no desktop. Who looks on through the viewer is told. */
export const shell = guarded('shell', {
  async openExternal(url: string): Promise<void> {
    ask('address', 'shell.openExternal', url)
  },
  async openPath(path: string): Promise<string> {
    ask('path', 'shell.openPath', path)
    return ''
  },
  showItemInFolder(path: string): void {
    ask('path', 'shell.showItemInFolder', path)
  },
  async trashItem(_path: string): Promise<void> {
    throw new Error('The stand-in for the desktop shell has no waste bin')
  },
  beep(): void {
    record('shell.beep')
  },
})
