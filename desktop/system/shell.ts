import { record } from '../record'
import { guarded } from '../shellObject'

/** Nothing is really opened: the machine may have no desktop. */
export const shell = guarded('shell', {
  async openExternal(url: string): Promise<void> {
    record('shell.openExternal', url)
  },
  async openPath(path: string): Promise<string> {
    record('shell.openPath', path)
    return ''
  },
  showItemInFolder(path: string): void {
    record('shell.showItemInFolder', path)
  },
  async trashItem(path: string): Promise<void> {
    record('shell.trashItem', path)
  },
  beep(): void {
    record('shell.beep')
  },
})
