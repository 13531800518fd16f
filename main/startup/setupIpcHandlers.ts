import { installCaptchaRedirect } from '../network/requestHooks'
import { quickTools } from '../quickTools/quickTools'
import { setupQuickToolIpc } from '../quickTools/requests'
import { setupClipboard } from '../clipboard/clipboard'
import { setupForbiddenApps } from '../selectionTool/forbiddenApps'
import { setupShortcutIpc } from '../shortcuts/shortcuts'
import { setupSpeechPlaybackExclusivity, setupVoiceRelay } from '../speech/speech'
import { setupDeskRelays } from '../workbench/deskRelays'

/** What pages tell the host beside tabs, windows and preferences. To be called once, before the first page loads. */
export function setupIpcHandlers(): void {
  installCaptchaRedirect()
  setupForbiddenApps()
  setupDeskRelays()
  setupClipboard()
  setupVoiceRelay()
  setupSpeechPlaybackExclusivity()
  setupQuickToolIpc()
  setupShortcutIpc()
  quickTools.floatingBall?.setupFloatingBallIpc()
}
