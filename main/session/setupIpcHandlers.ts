import { installCaptchaRedirect } from '../network/requestHooks'
import { quickTools } from '../quickTools/quickTools'
import { setupQuickToolIpc } from '../quickTools/requests'
import { setupShortcutIpc } from '../shortcuts/shortcuts'
import { setupClipboard } from './clipboard'
import { setupDeskRelays } from './deskRelays'
import { setupForbiddenApps } from './forbiddenApps'
import { setupSignIn } from './signIn'
import { setupSpeechPlaybackExclusivity, setupVoiceRelay } from './speech'

/** What pages tell the host beside tabs, windows and preferences. To be called once, before the first page loads. */
export function setupIpcHandlers(): void {
  installCaptchaRedirect()
  setupSignIn()
  setupForbiddenApps()
  setupDeskRelays()
  setupClipboard()
  setupVoiceRelay()
  setupSpeechPlaybackExclusivity()
  setupQuickToolIpc()
  setupShortcutIpc()
  quickTools.floatingBall?.setupFloatingBallIpc()
}
