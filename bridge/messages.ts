/** The only place where the bridge scripts touch the shell's own message functions for sending. */
import { ipcRenderer } from 'electron'
import type { Answer, Arguments, Requests } from '../shared/channels'

export const send = (name: string, ...values: unknown[]): void => ipcRenderer.send(name, ...values)

/** A page gets the host's own error text, without what the shell writes before it. */
export async function invoke(name: string, ...values: unknown[]): Promise<unknown> {
  try {
    return await ipcRenderer.invoke(name, ...values)
  } catch (error) {
    const text = error instanceof Error ? error.message : String(error)
    throw new Error(text.replace(/^Error invoking remote method '[^']*': (?:\w*Error: )?/, ''), { cause: error })
  }
}

export const ask = <K extends keyof Requests>(
  name: K,
  ...values: Arguments<Requests[K]>
): Promise<Answer<Requests[K]>> => invoke(name, ...values) as Promise<Answer<Requests[K]>>
