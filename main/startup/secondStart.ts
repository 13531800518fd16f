import { app } from 'electron'
import { getBrowserManager, getMainWindow } from '../mainWindow/accessors'
import { logger } from '../log/logger'
import { logSecurityEvent, validateBrowserTabUrl } from '../network/UrlSecurity'
import { showMainWindow } from '../mainWindow/bringForward'
import { openWanted } from '../tabs/newWindows'

/** Addresses that came while this start was under way itself. */
const waiting: string[] = []

/** Another start of the application only brings this one forward, with the web address that it was given. */
export function followSecondStarts(): void {
  app.on('second-instance', (_event, words) => {
    const address = words.find((word) => /^http/i.test(word))
    if (getMainWindow()) {
      showMainWindow()
      if (address) open(address)
    } else if (address) waiting.push(address)
  })
}

/** To be called once the first tab is there. */
export function openWaitingAddresses(): void {
  for (const address of waiting.splice(0)) open(address)
}

function open(address: string): void {
  const result = validateBrowserTabUrl(address, false)
  if (!result.isValid) {
    logSecurityEvent({ details: result.error, source: 'second-instance', url: address })
    return
  }
  const tabs = getBrowserManager()
  if (!tabs) return
  openWanted(tabs, result.sanitizedUrl).catch((error: unknown) => logger.warn('[启动] 无法打开网址:', error))
}
