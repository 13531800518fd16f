import { inspect } from 'node:util'
import { app, crashReporter, net } from 'electron'
import { configuration } from '../configuration'
import { logger } from '../log/logger'
import { withoutSecrets } from '../log/withoutSecrets'
import { isOpenHarmony } from '../platform'
import { mainStore } from '../store/mainStore'

/** In one run: an error in a timer would else be sent all day. */
const MOST_REPORTS = 20
const reported = new Set<string>()

/** Reports crashed processes, and errors that nobody caught in the host, to the configured address if there is one. */
export function initCrashReporting(): void {
  const { address } = configuration.crashReports
  if (!address || isOpenHarmony) return
  const report = (failure: unknown): void =>
    void reportFailure(failure).catch((error: unknown) => logger.warn('[崩溃上报] 发送失败:', error))
  process.on('uncaughtException', report)
  process.on('unhandledRejection', report)
  try {
    crashReporter.start({
      submitURL: address,
      productName: 'RerovuZuzu',
      ignoreSystemCrashHandler: true,
      globalExtra: describeSender(),
    })
  } catch (error) {
    logger.error('[崩溃上报] 启动失败:', error)
  }
}

const describeSender = (): Record<string, string> => ({
  publicKey: configuration.crashReports.publicKey,
  release: 'new_client_main_1.1.01',
  account_id: mainStore.getText('account_id') ?? 'null',
  client_version: app.getVersion() || 'null',
})

/** Sends the form that a crashed process sends, with the field `error` in place of its dump. */
async function reportFailure(failure: unknown): Promise<void> {
  // an error's other fields may hold a request with its headers
  const error = withoutSecrets(
    failure instanceof Error ? (failure.stack ?? failure.message) : inspect(failure, { depth: 0 }),
  )
  if (reported.has(error) || reported.size >= MOST_REPORTS) return
  reported.add(error)
  const body = new FormData()
  for (const [name, value] of Object.entries({ ...describeSender(), error })) body.set(name, value)
  await app.whenReady()
  const { ok, status } = await net.fetch(configuration.crashReports.address, { method: 'POST', body })
  if (!ok) throw new Error(`HTTP ${status}`)
}
