/**
 * The only place where host code touches the shell's message functions. Each handler names who may call it, and the
 * rule is applied to the real sender at every call.
 */
import { ipcMain, type IpcMainEvent, type IpcMainInvokeEvent, type WebContents } from 'electron'
import type { Answer, Arguments, Notices, Pushes, Requests, SyncRequests } from '../shared/channels'
import { isOnHost } from '../shared/config/hosts'
import { isOnRoute } from '../shared/pageProgram'
import { configuration } from './configuration'
import { logger } from './log/logger'
import { isFlood, isLong } from './network/measure'
import { isMainFrame, isTrustedRendererSender, type PageRequest } from './pages'

export type SenderRule = (request: PageRequest) => boolean

/** The main frame of a page of the built page program. */
export const programPage: SenderRule = isTrustedRendererSender
/** A page of the built page program that shows one of the routes. */
export const programRoute =
  (...routes: string[]): SenderRule =>
  (request) =>
    isTrustedRendererSender(request) && isOnRoute(request.senderFrame!.url, ...routes)
/** Also the service's own web pages, which may be shown in tabs. */
export const ownPage: SenderRule = (request) =>
  isTrustedRendererSender(request) || (isMainFrame(request) && isServicePage(request.senderFrame!.url))
export const anyPage: SenderRule = () => true

function isServicePage(address: string): boolean {
  return address.startsWith('https:') && isOnHost(address, configuration.pages.webHosts)
}

/** Sites may send little, and not much of it. */
const mayPass = (rule: SenderRule, request: PageRequest, values: unknown[]): boolean =>
  rule(request) && (ownPage(request) || !(isFlood(request.sender) || isLong(values)))

const answered = new Set<string>()

/**
 * Answers a request. A refused sender gets the error text `denied`. The first handler of a name stays; the returned
 * function removes it.
 */
export function answer<K extends keyof Requests>(
  name: K,
  mayCall: SenderRule,
  handler: (
    request: IpcMainInvokeEvent,
    ...values: Arguments<Requests[K]>
  ) => Answer<Requests[K]> | Promise<Answer<Requests[K]>>,
  denied = 'request_denied',
): () => void {
  if (answered.has(name)) return () => {}
  answered.add(name)
  ipcMain.handle(name, (request, ...values: unknown[]) => {
    if (!mayPass(mayCall, request, values)) throw new Error(denied)
    return handler(request, ...(values as Arguments<Requests[K]>))
  })
  return () => {
    ipcMain.removeHandler(name)
    answered.delete(name)
  }
}

/** Hears a one-way message; those of senders that the rule refuses are dropped. */
export function listen<K extends keyof Notices>(
  name: K,
  maySend: SenderRule,
  handler: (message: IpcMainEvent, ...values: Arguments<Notices[K]>) => void | Promise<void>,
): () => void {
  const heard = (message: IpcMainEvent, ...values: unknown[]): void => {
    if (!mayPass(maySend, message, values)) return
    // async so that a thrown error and a rejected promise end at the same place
    void (async () => handler(message, ...(values as Arguments<Notices[K]>)))().catch((error: unknown) =>
      logger.error(`[消息] ${name} 处理失败:`, error),
    )
  }
  ipcMain.on(name, heard)
  return () => void ipcMain.removeListener(name, heard)
}

/** Answers a request for which the page stands still; the handler must not wait for anything. */
export function answerSync<K extends keyof SyncRequests>(
  name: K,
  handler: (...values: Arguments<SyncRequests[K]>) => Answer<SyncRequests[K]>,
): void {
  ipcMain.on(name, (message, ...values) => {
    message.returnValue = handler(...(values as Arguments<SyncRequests[K]>))
  })
}

/** Sends a one-way message to a page that may be gone; answers whether it was sent. */
export function safeSendToWebContents<K extends keyof Pushes>(
  page: WebContents | null | undefined,
  name: K,
  ...values: Arguments<Pushes[K]>
): boolean {
  if (!page || page.isDestroyed()) {
    logger.warn(`[消息] 页面已关闭，消息未发送: ${name}`)
    return false
  }
  try {
    page.send(name, ...values)
    return true
  } catch (error) {
    logger.error(`[消息] 发送失败: ${name}`, error)
    return false
  }
}
