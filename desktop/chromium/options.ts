/*
 * Gathers what a start of Chromium needs and prepares the folders for it: data, helpers and proxy
 * extension lie side by side in the given folder. The fields are worked out in the order they are
 * written, so a missing program throws before any file is written, an unusable port only
 * afterwards.
 */
import { join } from 'node:path'
import { commandLine } from '../app/commandLine'
import { systemLanguage } from '../app/language'
import { Obstacle } from '../obstacle'
import { chromiumEnvironment } from './environment'
import type { ChromiumOptions } from './flags'
import { findChromium } from './findChromium'
import { writeProxyExtension } from './proxyExtension'

/** How Chromium is to start for an application that keeps its session in this folder. */
export const chromiumOptions = (folder: string, userAgent: string): ChromiumOptions => ({
  program: findChromium(),
  folder: join(folder, 'chromium'),
  environment: chromiumEnvironment(join(folder, 'chromium-helpers')),
  proxyExtension: writeProxyExtension(join(folder, 'chromium-proxy')),
  userAgent,
  language: systemLanguage(),
  debuggingPort: debuggingPort(),
  further: commandLine.chromiumFlags,
})

function debuggingPort(): number | undefined {
  if (!commandLine.hasSwitch('remote-debugging-port')) return undefined
  const value = commandLine.getSwitchValue('remote-debugging-port')
  const port = Number(value)
  // `value` is tested by itself because `Number('')` is 0, and an empty switch would pass as port
  // 0. "9222" gives 9222; "80.5" and "65536" are refused.
  if (value && Number.isInteger(port) && port >= 0 && port < 65536) return port
  throw new Obstacle(`--remote-debugging-port needs a number from 0 to 65535, not "${value}".`)
}
