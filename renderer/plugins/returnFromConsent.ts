import { type PluginAuthState, takeAuthorisation } from '../conversation'
import { popups } from '../shell/popups'
import { dontAskAgain } from './choosePlugin'
import { pluginAuthCallback } from './pluginsApi'

/** How long a consent stays open, in milliseconds. Any site can lead to the desk with a code of its own. */
const CONSENT_TIME = 10 * 60_000
const FAILED = '插件授权失败，请稍后重试'

/**
 * A plugin's maker has sent the user back with a code. Resolves where the user was; nothing when nobody was sent there,
 * or another account, or too long ago.
 */
export async function returnFromConsent(code: string): Promise<PluginAuthState | undefined> {
  const state = takeAuthorisation()
  if (!state) return undefined
  const { infoId, askedAt = 0 } = state
  if (Math.abs(Date.now() - askedAt) > CONSENT_TIME) return void popups.message.error(FAILED)
  try {
    await pluginAuthCallback({ infoId, code, redirectUri: '/desk' })
    void popups.message.success('插件授权成功')
  } catch (error) {
    console.warn('The plugin was not allowed', error)
    dontAskAgain(String(infoId)) // its conversation would lead there at once
    void popups.message.error(FAILED)
  }
  return state
}
