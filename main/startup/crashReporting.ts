import { app, crashReporter } from 'electron'
import { configuration } from '../configuration'
import { logger } from '../log/logger'
import { isOpenHarmony } from '../platform'
import { mainStore } from '../store/mainStore'

/** Sends reports of crashed processes to the configured address; without one, nothing is reported. */
export function initCrashReporting(): void {
  const { address, publicKey } = configuration.crashReports
  if (!address || isOpenHarmony) return
  try {
    crashReporter.start({
      submitURL: address,
      productName: 'RerovuZuzu',
      ignoreSystemCrashHandler: true,
      globalExtra: {
        publicKey,
        release: 'new_client_main_1.1.01',
        account_id: mainStore.getText('account_id') ?? 'null',
        client_version: app.getVersion() || 'null',
      },
    })
  } catch (error) {
    logger.error('[崩溃上报] 启动失败:', error)
  }
}
