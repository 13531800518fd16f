/*
 * Starts the lookup of the device identifier without waiting for it, installs the request header
 * policy and answers pages that ask for version, channel or platform. When a page reports
 * refreshed credentials, the policy is installed again.
 */
import { app } from 'electron'
import { logger } from '../log/logger'
import { answer, listen, ownPage } from '../messages'
import { installRequestHeaderPolicy } from '../network/requestHooks'
import { isMac, isOpenHarmony } from '../platform'
import { readDeviceId } from './deviceId'
import { readInstallerChannel } from './installerChannel'

const platformWord = isOpenHarmony ? 'ohos' : isMac ? 'mac' : 'win'

/** Tells pages about this client, and tells the service with every request of theirs. */
export function setupClientInfoIpc(): void {
  // Read once per start, so each later answer gives this same value.
  const channel = readInstallerChannel()
  readDeviceId().catch((error: unknown) => logger.error('[设备标识] 保存失败:', error))
  installRequestHeaderPolicy()
  answer('client:version', ownPage, () => app.getVersion())
  answer('client:channel', ownPage, () => channel)
  answer('client:platform', ownPage, () => platformWord)
  listen('client:credentials-refreshed', ownPage, installRequestHeaderPolicy)
}
