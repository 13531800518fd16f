import { shell } from 'electron'
import type { Asker } from './askers'
import { decide } from './permissions'

/** Opens an address such as "mailto:..." with the program to which the system gives it, if the user agrees. */
export async function offerToOtherProgram(asker: Asker, externalURL: string): Promise<void> {
  if (!(await decide(asker, { permission: 'openExternal', externalURL }))) return
  await shell.openExternal(externalURL).catch(() => {}) // the system tells the user itself
}
