/*
 * Carries messages from a page to the host's code. `deliverMessage` passes them on without holding
 * up the page's script, while `askListeners` returns a promise that is settled through the event's
 * `returnValue`. Both build their event with `describeSender`, and both turn to the `ipc` of the
 * contents before the shared `ipcMain`.
 */
import type { PageMessage } from '../inside/parameters'
import { pack } from '../inside/values'
import { ipcMain, type IpcMain } from '../ipcMain'
import { shellEvent, throwLater } from '../shellObject'
import type { WebContents } from './webContents'
import type { WebFrameMain } from './webFrameMain'

type IpcMessage = Extract<PageMessage, { channel: string }>
export type Reply = { type: 'answer'; value: unknown } | { type: 'failure'; error: string }

const describeSender = (sender: WebContents, senderFrame: WebFrameMain | null): object =>
  shellEvent({
    type: 'frame',
    sender,
    senderFrame,
    processId: 1,
    frameId: senderFrame?.routingId ?? -1,
    ports: [],
    reply: (channel: string, ...values: unknown[]) => sender.send(channel, ...values),
  })

/** Brings a page's message to the host's listeners or handler. Only "invoke" gets a reply. */
export async function deliverMessage(
  sender: WebContents,
  senderFrame: WebFrameMain | null,
  message: IpcMessage,
): Promise<Reply | undefined> {
  const event = describeSender(sender, senderFrame)
  if (message.type === 'invoke') return callHandler(sender.ipc, event, message)
  sender.emit('ipc-message', event, message.channel, ...message.values)
  sender.ipc.emit(message.channel, event, ...message.values)
  ipcMain.emit(message.channel, event, ...message.values)
  return undefined
}

async function callHandler(ipc: IpcMain, event: object, { channel, values }: IpcMessage): Promise<Reply> {
  try {
    // A handler on the contents' own `ipc` hides one for the same channel on `ipcMain`, so no more
    // than one runs.
    const handler = ipc.handlerOf(channel) ?? ipcMain.handlerOf(channel)
    if (!handler) throw new Error(`No handler registered for '${channel}'`)
    const value = await handler(event, ...(values as never[]))
    pack(value) // what can't be sent fails here, where the page still gets an answer
    return { type: 'answer', value }
  } catch (error) {
    console.error(`Error occurred in handler for '${channel}':`, error)
    // The page gets the error as text only, such as "Error: No handler registered for 'x'"; the
    // stack stays in the host's console.
    return { type: 'failure', error: String(error) }
  }
}

/** The page stands still until a listener has set `returnValue`, at once or later. */
export function askListeners(
  sender: WebContents,
  senderFrame: WebFrameMain | null,
  { channel, values }: IpcMessage,
): Promise<unknown> {
  return new Promise((resolve) => {
    const event = describeSender(sender, senderFrame)
    let returned: unknown
    // An accessor, so that the assignment itself resolves the promise. A second assignment changes
    // what the getter returns, but the page keeps the first answer.
    Object.defineProperty(event, 'returnValue', {
      get: () => returned,
      set: (now) => {
        pack(now) // what can't be sent fails here
        returned = now
        resolve(now)
      },
    })
    sender.emit('ipc-message-sync', event, channel, ...values)
    // Collected before the first call, so listeners that are added or removed during the loop
    // don't change who is called.
    const listeners = [sender.ipc, ipcMain].flatMap((ipc) => ipc.rawListeners(channel))
    try {
      for (const listener of listeners) listener.call(ipcMain, event, ...values)
    } catch (error) {
      throwLater(error)
      // Without effect if an earlier listener has set `returnValue`. Those after the one that
      // threw are skipped.
      resolve(null) // the page must not wait for good
    }
    // Listeners of 'ipc-message-sync' don't count here, though a value that one of them has set at
    // once still wins over this null.
    if (listeners.length === 0) {
      console.warn(
        `WebContents #${sender.id} called ipcRenderer.sendSync() with '${channel}' channel without listeners.`,
      )
      resolve(null)
    }
  })
}
