import { contextBridge } from 'electron'
import { isPageProgram } from '../shared/pageProgram'
import { missingTools, pageConfiguration, pageProgramUrl, runtime } from './pageArguments'

/** Pages of the page program get the addresses and host names of this installation, and what it goes without. */
export function exposeConfiguration(): void {
  if (pageConfiguration && isPageProgram(location.href, pageProgramUrl)) {
    contextBridge.exposeInMainWorld('desktopConfiguration', pageConfiguration)
    contextBridge.exposeInMainWorld('missingDesktopTools', missingTools)
  }
}

export const exposeRuntime = (): void => contextBridge.exposeInMainWorld('rerovuZuzutopRuntime', runtime())
