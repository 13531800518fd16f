import type { WebContentsView } from 'electron'
import { logger } from '../../log/logger'
import type { BrowserManager } from '../BrowserManager'
import type { BrowserTab } from '../BrowserTab'
import { buildDnsErrorPage, buildSslErrorPage, DNS_ERROR_ICON, SSL_ERROR_ICON } from './markup'

export interface LoadFailure {
  /** Chromium's number and name, such as -102 and "ERR_CONNECTION_REFUSED". */
  code: number
  description: string
  address: string
}

export const ABORTED = -3
/** A generic failure, a changed network, no network, and a network that refuses the application. */
export const isNetworkError = (code: number): boolean => [-2, -21, -106, -138].includes(code)
/** These are shown under one name, that of the commonest. */
const NAME_AND_CONNECTION_ERRORS = [-105, -118, -100]
const isCertificateError = (code: number): boolean => code <= -200 && code >= -211

/** Explains in the tab why its page couldn't be loaded. */
export async function showLoadError(manager: BrowserManager, tab: BrowserTab, failure: LoadFailure): Promise<void> {
  const { code, description, address } = failure
  if (isCertificateError(code)) await handleSslError(manager, tab, address, description)
  else await handleDnsError(manager, tab, address, NAME_AND_CONNECTION_ERRORS.includes(code) ? undefined : description)
}

function handleDnsError(manager: BrowserManager, tab: BrowserTab, address: string, code?: string): Promise<void> {
  manager.batchUpdateTabInfo(tab.id, { title: '网页无法访问', favicon: DNS_ERROR_ICON })
  return injectErrorPage(tab.view, buildDnsErrorPage(address, code))
}

function handleSslError(manager: BrowserManager, tab: BrowserTab, address: string, description: string): Promise<void> {
  manager.batchUpdateTabInfo(tab.id, { title: '连接不安全', favicon: SSL_ERROR_ICON })
  return injectErrorPage(tab.view, buildSslErrorPage(address, description))
}

async function injectErrorPage(view: WebContentsView, markup: string): Promise<void> {
  try {
    await fillErrorDocument(view, `root.lang = 'zh-CN'; root.innerHTML = ${JSON.stringify(markup)}`)
  } catch (error) {
    logger.info('Failed to inject error page:', error)
    await fillErrorDocument(view, `document.body.innerHTML = ${JSON.stringify(FALLBACK)}`).catch((second: unknown) =>
      logger.info('Failed to inject fallback error page:', second),
    )
  }
}

const FALLBACK = '<div style="margin: 40vh auto; text-align: center"><h1>页面加载失败</h1><p>请稍后重试</p></div>'

/** The script waits for the end of the load: by then the user may have gone on to a page that must stay as it is. */
async function fillErrorDocument({ webContents }: WebContentsView, script: string): Promise<void> {
  await webContents.executeJavaScript(
    `if (location.protocol === 'chrome-error:') { const root = document.documentElement; ${script} }`,
  )
}
