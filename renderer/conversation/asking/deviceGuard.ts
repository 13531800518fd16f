import type { OutsideScripts } from '../../../shared/service/outsideScripts'
import { configuration } from '../../shell/configuration'
import { loadScript } from '../../shell/utilities'

/** Milliseconds that a question waits for the script, which was asked for when the page opened. */
const PATIENCE = 3000

const page: OutsideScripts = globalThis as typeof globalThis & OutsideScripts

export const loadDeviceGuard = (): Promise<void> => loadScript(configuration.scripts.deviceGuard, PATIENCE)

/** What the device's judge says about this question; empty when it can't be asked. It may also never answer. */
export async function getDeviceToken(): Promise<string> {
  try {
    await loadDeviceGuard()
    const { initGeeGuard } = page
    if (!initGeeGuard) return ''
    return await new Promise<string>((resolve) => {
      initGeeGuard({ appId: configuration.deviceGuardId }, ({ data }) => resolve(data.gee_token))
    })
  } catch (error) {
    console.warn('A question goes without a device token', error)
    return ''
  }
}
