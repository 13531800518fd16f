import { type PluginAuthState, takeAuthorisation } from '../conversation'
import { popups } from '../shell/popups'
import { dontAskAgain } from './choosePlugin'
import { pluginAuthCallback } from './pluginsApi'

/**
 * A plugin's maker has sent the user back with a code. Resolves where the user was; nothing when nobody was sent there,
 * or another account.
 */
export async function returnFromConsent(code: string): Promise<PluginAuthState | undefined> {
  const state = takeAuthorisation()
  if (!state) return undefined
  const { infoId } = state
  try {
    await pluginAuthCallback({ infoId, code, redirectUri: '/desk' })
    void popups.message.success('插件授权成功')
  } catch (error) {
    console.warn('The plugin was not allowed', error)
    dontAskAgain(String(infoId)) // its conversation would lead there at once
    void popups.message.error('插件授权失败，请稍后重试')
  }
  return state
}
