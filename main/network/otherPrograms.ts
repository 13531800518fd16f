import { shell, type WebContents } from 'electron'
import { addressOf } from '../pages'
import { decide } from './permissions'

/** Opens an address such as "mailto:..." with the program to which the system gives it, if the user agrees. */
export async function offerToOtherProgram(page: WebContents, externalURL: string): Promise<void> {
  if (!(await decide(page, addressOf(page), { permission: 'openExternal', externalURL }))) return
  await shell.openExternal(externalURL).catch(() => {}) // the system tells the user itself
}
