/**
 * Own pages use camera, microphone and devices freely; the user is asked for every outside site and every frame, and before
 * anybody starts another program: one question at a time, only after a press in the page, and for no longer than the page
 * is there. Mails and calls need the press alone.
 */
import { app, BrowserWindow, dialog, type MessageBoxOptions, session, type WebContents } from 'electron'
import { logger } from '../log/logger'
import { whenDocumentEnds } from '../whenDocumentEnds'
import { type Asker, whoAsks } from './askers'
import { isFlood } from './measure'
import { PRESS_LASTS, takePress } from './presses'
import { decisionKeys, isOfScreen, isSensitive, permissionLabel, type Wish } from './permissionRules'

/** The user's answers, until the application ends. */
const decisions = new Map<string, boolean>()
const questions = new WeakMap<WebContents, Promise<unknown>>()

/** Ends when the user has answered what the page asks for. */
export const questionOf = (page: WebContents): Promise<unknown> | undefined => questions.get(page)

export function installPermissionHandlers(): void {
  const { defaultSession } = session
  defaultSession.setPermissionRequestHandler((page, permission, callback, details) => {
    const asker = whoAsks(page, { address: details.requestingUrl, isMainFrame: details.isMainFrame })
    if (isTooMuch(asker, permission)) return callback(false)
    decide(asker, { ...details, permission }).then(callback, (error: unknown) => {
      logger.error('[Permission] 权限请求处理异常，默认拒绝:', error)
      callback(false)
    })
  })
  defaultSession.setPermissionCheckHandler((page, permission, requestingOrigin, details) => {
    const { requestingUrl, mediaType, fileAccessType, filePath } = details
    // the origin of a page that runs from a file doesn't tell which file it is
    const address = requestingUrl || (requestingOrigin.startsWith('file:') ? '' : requestingOrigin)
    // about files the shell asks without a page, and never calls the frame the main one
    const asker = whoAsks(page, { address, isMainFrame: details.isMainFrame || permission === 'fileSystem' })
    const wish: Wish = { permission, mediaTypes: mediaType && [mediaType], fileAccessType, filePath }
    if (isTooMuch(asker, permission)) return false
    if (!isSensitive(wish) || isTrustedWith(asker, wish) || earlierAnswer(asker, wish)) return true
    logger.info(`[Permission] 外部来源敏感权限检查被拒绝: ${permission} <- ${asker.name}`)
    return false
  })
  // the shell names only an origin here, which may be that of a frame in anybody's page
  defaultSession.setDevicePermissionHandler(({ deviceType, origin }) => {
    logger.warn(`[Permission] 外部来源设备访问被拒绝: ${deviceType} <- ${origin}`)
    return false
  })
  // unheard, the shell would send the user's first one to any site that wants to know who he is
  app.on('select-client-certificate', (event, _page, _address, _certificates, choose) => {
    event.preventDefault()
    choose()
  })
  logger.info('[Permission] 默认会话权限管控已启用')
}

/** A site that wishes without end gets nothing, not even a line in the log. Who wants to leave full screen always can. */
const isTooMuch = ({ page, isTrusted }: Asker, permission: string): boolean =>
  page !== null && !isTrusted && permission !== 'fullscreen' && isFlood(page)

const capturing = new WeakSet<WebContents>()

/** Whether the page has been given the camera or a microphone since it was loaded. */
export const mayCapture = (page: WebContents): boolean => capturing.has(page)

function rememberCapture(page: WebContents): void {
  if (capturing.has(page)) return
  capturing.add(page)
  const stop = whenDocumentEnds(page, () => {
    capturing.delete(page)
    stop()
  })
}

/** No trust reaches as far as another program: the address may stand in a text that somebody else wrote. */
const isTrustedWith = (asker: Asker, wish: Wish): boolean => asker.isTrusted && wish.permission !== 'openExternal'

/** Under a name that others can use as well, no answer is kept: a no would hold for them, too. */
function earlierAnswer(asker: Asker, wish: Wish): boolean | undefined {
  if (!asker.isUnmistakable) return undefined
  const answers = decisionKeys(asker.name, wish).map((key) => decisions.get(key))
  return answers.includes(false) ? false : answers.every(Boolean) || undefined
}

function keepAnswer(asker: Asker, wish: Wish, isAllowed: boolean): void {
  if (!asker.isUnmistakable) return
  for (const key of decisionKeys(asker.name, wish)) {
    // a no to two devices takes none away that the site has got before
    if (isAllowed || !decisions.has(key)) decisions.set(key, isAllowed)
  }
}

/** Whether the asker may have what it wishes. */
export async function decide(asker: Asker, wish: Wish): Promise<boolean> {
  const isAllowed = await judge(asker, wish)
  if (isAllowed && asker.page && wish.permission === 'media') rememberCapture(asker.page)
  return isAllowed
}

async function judge(asker: Asker, wish: Wish): Promise<boolean> {
  const { page, name } = asker
  if (!isSensitive(wish)) return wish.permission !== 'openExternal' || (page !== null && takePress(page, PRESS_LASTS))
  const what = `${wish.permission} <- ${name}`
  if (isTrustedWith(asker, wish)) {
    logger.info(`[Permission] 可信来源放行硬件权限: ${what}`)
    return true
  }
  if (isOfScreen(wish)) {
    logger.info(`[Permission] 网站不能采集屏幕，不予询问: ${what}`)
    return false
  }
  const known = earlierAnswer(asker, wish)
  if (known !== undefined) {
    logger.info(`[Permission] 命中会话决策缓存: ${what} => ${known}`)
    return known
  }
  if (!page || questions.has(page) || !takePress(page)) {
    logger.warn(`[Permission] 用户未在页面中操作，不予询问: ${what}`)
    return false
  }
  logger.warn(`[Permission] 外部页面请求硬件权限，弹窗询问用户: ${what}`)
  const allowed = await askWhileOpen(page, asker, permissionLabel(wish))
  if (allowed === undefined) return false
  keepAnswer(asker, wish, allowed)
  logger.info(`[Permission] 用户决策: ${what} => ${allowed ? '允许' : '禁止'}`)
  return allowed
}

/** Answers nothing when the page has gone before the user decided. */
async function askWhileOpen(page: WebContents, asker: Asker, label: string): Promise<boolean | undefined> {
  const gone = new AbortController()
  const stopListening = whenDocumentEnds(page, () => gone.abort())
  const question = askUser(page, asker, label, gone.signal)
  questions.set(page, question)
  try {
    const allowed = await question
    return gone.signal.aborted ? undefined : allowed
  } finally {
    questions.delete(page)
    stopListening()
  }
}

async function askUser(page: WebContents, asker: Asker, label: string, signal: AbortSignal): Promise<boolean> {
  const warning = asker.isTrusted ? '' : '该网站并非BranticOndrel官方站点，'
  const question: MessageBoxOptions = {
    type: 'warning',
    title: '权限请求',
    message: `网页请求使用「${label}」`,
    detail: `来源网站：${asker.name || '未知来源'}\n\n${warning}是否允许其访问「${label}」？请仅在确认可信时允许。`,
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
