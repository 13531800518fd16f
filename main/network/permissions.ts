/**
 * Own pages use camera, microphone and devices freely; the user is asked for every outside site: one question at a time,
 * only after a press in the page, and for no longer than the page is there.
 */
import { BrowserWindow, dialog, type MessageBoxOptions, session, type WebContents } from 'electron'
import { logger } from '../log/logger'
import { addressOf } from '../pages'
import { isTrustedDomain } from './UrlSecurity'
import { takePress } from './presses'
import { decisionKey, isSensitive, permissionLabel, type Wish } from './permissionRules'

/** The user's answers, until the application ends. */
const decisions = new Map<string, boolean>()
const questions = new WeakMap<WebContents, Promise<unknown>>()

/** Where the pages come from that have shown nothing of their own yet. */
const openers = new WeakMap<WebContents, string>()

/** A new tab that leads to another program at once has no address; who opened it has one. */
export const rememberOpener = (page: WebContents, address: string): void => void openers.set(page, address)

/** Ends when the user has answered what the page asks for. */
export const questionOf = (page: WebContents): Promise<unknown> | undefined => questions.get(page)

export function installPermissionHandlers(): void {
  const { defaultSession } = session
  defaultSession.setPermissionRequestHandler((page, permission, callback, details) => {
    const address = details.requestingUrl || (page && addressOf(page)) || ''
    const { mediaTypes, externalURL } = details as Omit<Wish, 'permission'>
    decide(page, address, { permission, mediaTypes, externalURL }).then(callback, (error: unknown) => {
      logger.error('[Permission] 权限请求处理异常，默认拒绝:', error)
      callback(false)
    })
  })
  defaultSession.setPermissionCheckHandler((page, permission, requestingOrigin, { requestingUrl }) => {
    // the origin of a page that runs from a file doesn't tell which file it is
    const address =
      requestingUrl || (requestingOrigin.startsWith('file:') && page && addressOf(page)) || requestingOrigin
    if (!isSensitive({ permission }) || isTrustedDomain(address)) return true
    const origin = originOf(address)
    if (decisions.get(decisionKey(origin, { permission }))) return true
    logger.info(`[Permission] 外部来源敏感权限检查被拒绝: ${permission} <- ${origin}`)
    return false
  })
  defaultSession.setDevicePermissionHandler(({ deviceType, origin }) => {
    if (isTrustedDomain(origin)) return true
    logger.warn(`[Permission] 外部来源设备访问被拒绝: ${deviceType} <- ${origin}`)
    return false
  })
  logger.info('[Permission] 默认会话权限管控已启用')
}

/** Whether the page may have what it wishes. */
export async function decide(page: WebContents | null, shown: string, wish: Wish): Promise<boolean> {
  if (!isSensitive(wish)) return true
  const address = (/^(about:blank)?$/.test(shown) && page && openers.get(page)) || shown
  const origin = originOf(address)
  const what = `${wish.permission} <- ${origin}`
  if (isTrustedDomain(address)) {
    logger.info(`[Permission] 可信来源放行硬件权限: ${what}`)
    return true
  }
  const key = decisionKey(origin, wish)
  const known = decisions.get(key)
  if (known !== undefined) {
    logger.info(`[Permission] 命中会话决策缓存: ${what} => ${known}`)
    return known
  }
  if (!page || questions.has(page) || !takePress(page)) {
    logger.warn(`[Permission] 用户未在页面中操作，不予询问: ${what}`)
    return false
  }
  logger.warn(`[Permission] 外部页面请求硬件权限，弹窗询问用户: ${what}`)
  const allowed = await askWhileOpen(page, origin, permissionLabel(wish))
  if (allowed === undefined) return false
  decisions.set(key, allowed)
  logger.info(`[Permission] 用户决策: ${what} => ${allowed ? '允许' : '禁止'}`)
  return allowed
}

/** Answers nothing when the page has gone before the user decided. */
async function askWhileOpen(page: WebContents, origin: string, label: string): Promise<boolean | undefined> {
  const gone = new AbortController()
  const end = (): void => gone.abort()
  page.once('destroyed', end)
  page.once('did-navigate', end)
  const question = askUser(page, origin, label, gone.signal)
  questions.set(page, question)
  try {
    const allowed = await question
    return gone.signal.aborted ? undefined : allowed
  } finally {
    questions.delete(page)
    page.off('destroyed', end)
    page.off('did-navigate', end)
  }
}

async function askUser(page: WebContents, origin: string, label: string, signal: AbortSignal): Promise<boolean> {
  const question: MessageBoxOptions = {
    type: 'warning',
    title: '权限请求',
    message: `网页请求使用「${label}」`,
    detail: `来源网站：${origin || '未知来源'}\n\n该网站并非BranticOndrel官方站点，是否允许其访问「${label}」？请仅在确认可信时允许。`,
    buttons: ['禁止', '允许'],
    defaultId: 0,
    cancelId: 0,
    signal,
  }
  const window =
    BrowserWindow.fromWebContents(page) ?? BrowserWindow.getFocusedWindow() ?? BrowserWindow.getAllWindows()[0]
  const { response } = await (window ? dialog.showMessageBox(window, question) : dialog.showMessageBox(question))
  return response === 1
}

const originOf = (address: string): string => (URL.canParse(address) ? new URL(address).origin : address)
