/** Decides which addresses a page may have opened, and which hosts are trusted with hardware. */
import type { WebContents } from 'electron'
import { isOnHost } from '../../shared/config/hosts'
import { configuration } from '../configuration'
import { logger } from '../log/logger'
import { isRendererAddress, isRendererPage } from '../pages'

const ALLOWED_PROTOCOLS = ['http:', 'https:']
/** Links may lead to any program of this machine, but none is trusted for that. */
const ALLOWED_DOMAINS = [...configuration.trustedDomains, 'localhost', '127.0.0.1']
const DANGEROUS_PROTOCOLS = ['shell:', 'file:', 'javascript:', 'data:', 'vbscript:', 'ms-msdt:', 'ms-search:']
/** Schemes that the browser answers itself; any other starts a program. */
const OWN_SCHEMES = /^(https?|wss?|ftp|file|about|blob|data|javascript|filesystem|view-source|chrome[\w-]*|devtools):/
/** Chromium takes no longer ones. */
const MAX_LENGTH = 2 * 1024 * 1024
const PRIVATE_HOST = /^(127|192\.168|10|172\.(1[6-9]|2\d|3[01]))\./

export type UrlValidationResult =
  | { isValid: true; sanitizedUrl: string; error?: undefined }
  | { isValid: false; error: string; sanitizedUrl?: undefined }

export interface SecurityEvent {
  type?: 'url_blocked'
  details: string
  source?: string
  url?: string
}

export const isAddress = (text: string): boolean => text.length <= MAX_LENGTH && URL.canParse(text)

/** For the log: one short line, whatever a hostile page put into the address. */
const shorten = (address: unknown): string => String(address).slice(0, 1000).replaceAll(/\p{C}/gu, '�')

const findDanger = (address: string): string | undefined =>
  DANGEROUS_PROTOCOLS.find((protocol) => address.trimStart().toLowerCase().startsWith(protocol))

export const isOtherProgram = (address: string): boolean =>
  isAddress(address) && !OWN_SCHEMES.test(new URL(address).protocol) && !findDanger(address)

const refuse = (error: string): UrlValidationResult => ({ isValid: false, error })

/** For addresses that pages ask to open in a tab; any host will do. */
export function validateBrowserTabUrl(address: string | null | undefined, allowEmpty = true): UrlValidationResult {
  const text = typeof address === 'string' ? address.trim() : ''
  if (!text) return allowEmpty ? { isValid: true, sanitizedUrl: '' } : refuse('URL不能为空')

  const danger = findDanger(text)
  if (danger) {
    logger.warn(`检测到危险协议: ${danger}, URL: ${shorten(text)}`)
    return refuse(`不允许的协议: ${danger}`)
  }
  if (!isAddress(text)) {
    logger.error(`URL解析失败: ${shorten(text)}`)
    return refuse('URL格式无效')
  }
  const url = new URL(text)
  if (!ALLOWED_PROTOCOLS.includes(url.protocol)) {
    logger.warn(`不允许的协议: ${url.protocol}, URL: ${shorten(text)}`)
    return refuse(`不支持的协议: ${url.protocol}`)
  }
  return { isValid: true, sanitizedUrl: url.href }
}

/** The same checks, and the host must be one of the allowed. */
export function validateUrl(address: string | null | undefined, allowEmpty = true): UrlValidationResult {
  const result = validateBrowserTabUrl(address, allowEmpty)
  if (!result.sanitizedUrl || isOnHost(result.sanitizedUrl, ALLOWED_DOMAINS)) return result
  const { hostname } = new URL(result.sanitizedUrl)
  logger.warn(`域名不在白名单中: ${hostname}, URL: ${shorten(result.sanitizedUrl)}`)
  return refuse(`不允许访问的域名: ${hostname}`)
}

/**
 * Anybody may have put there what such a page shows: in the stores, and where pages run that were written as an answer. On
 * a host of their own all pages are alike; beside the service, as on a developer's machine, the path tells them apart.
 */
export function mayBeAnybodys(address: string): boolean {
  const { objectStore, serviceHosts, pages } = configuration
  if (!serviceHosts.includes(pages.pictureStore) && isOnHost(address, [pages.pictureStore])) return true
  const url = URL.parse(address)
  return [objectStore, pages.codeRunner].some((place) => {
    if (!url || !place) return false
    return isOnHost(url, serviceHosts) ? url.href.startsWith(place) : url.origin === new URL(place).origin
  })
}

/** Whether the address is one of ours. What a page or a frame there may do is decided by `askers.ts`. */
export function isTrustedDomain(address: string | null | undefined): boolean {
  if (!address || !URL.canParse(address)) return false
  const { protocol } = new URL(address)
  return ALLOWED_PROTOCOLS.includes(protocol)
    ? isOnHost(address, configuration.trustedDomains) && !mayBeAnybodys(address)
    : isRendererAddress(address)
}

/** For links that a page asks to open outside the application. */
export function validateExternalLink(address: string, source = 'unknown'): { isValid: boolean; error?: string } {
  logger.info(`外部链接打开请求 - 来源: ${source}, URL: ${shorten(address)}`)
  const result = validateUrl(address, false)
  if (!result.isValid) {
    logger.warn(`外部链接验证失败 - 来源: ${source}, 错误: ${result.error}`)
    return result
  }
  const isProduction = configuration.pages.environment === 'production'
  if (isProduction && PRIVATE_HOST.test(new URL(result.sanitizedUrl).hostname)) return refuse('不允许访问内网地址')
  return { isValid: true }
}

/**
 * Whether a tab may follow its page to an address, by a link, a script or a redirect. Addresses that start other
 * programs are left to the permission handler, which asks the user.
 */
export function mayFollow(page: WebContents, address: string): boolean {
  if (isRendererAddress(address) && isRendererPage(page)) return true
  const danger = findDanger(address)
  if (danger) logSecurityEvent({ details: `不允许的协议: ${danger}`, source: 'navigation', url: address })
  return danger === undefined
}

export function logSecurityEvent({ type = 'url_blocked', details, source = 'unknown', url = 'N/A' }: SecurityEvent) {
  const event = { timestamp: new Date().toISOString(), type, details, source, url: shorten(url) }
  logger.warn('[安全事件]', JSON.stringify(event))
}
