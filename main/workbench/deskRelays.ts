/*
 * Takes messages from pages and turns each into something on the desk, in the main window or in
 * the other pages that list conversations. The second argument of `listen` is the rule for who may
 * send: mostly `ownPage`, but named routes for changed conversations and `anyPage` for telemetry.
 * What the `listen` calls return goes back to the caller as one list.
 */
import type { Feature } from '../mainWindow/Feature'
import { anyPage, listen, ownPage, programRoute, safeSendToWebContents } from '../messages'
import { ownPages } from '../pages'
import { quickTools } from '../quickTools/quickTools'
import { clearSelectedText } from '../selectionTool/selectedText'
import { mainStore } from '../store/mainStore'
import { addForDesk, openOnDesk } from '../tabs/deskRequests'
import { ensureDeskAndSendUploadInActiveTab } from '../tabs/openRequests'
import { sendToHomePage } from './homePage'

/** Small windows hand things to the desk, and the main window comes forward. */
export const installDeskRelays: Feature = (window, tabs) => {
  const bringForward = (): void => {
    quickTools.quickClient?.hide()
    window.show()
  }

  return [
    listen('todo:add', ownPage, () => {
      // Without a session the main window isn't shown, but the selected text is cleared all the
      // same.
      if (mainStore.get('ssoSessionId')) window.show()
      clearSelectedText()
    }),
    listen('agent-dialog:open', ownPage, (_message, agent) => {
      bringForward()
      return openOnDesk(tabs, (desk) => void safeSendToWebContents(desk, 'desk:agent-dialog', agent))
    }),
    listen('question:ask', ownPage, (_message, question) => {
      bringForward()
      return addForDesk(tabs, (desk) => void safeSendToWebContents(desk, 'desk:question', question))
    }),
    listen('files:upload-on-desk', ownPage, async (_message, files) => {
      bringForward()
      await ensureDeskAndSendUploadInActiveTab(tabs, files)
    }),
    listen(
      'conversations:changed',
      programRoute('quickclient', 'ai-chat-manager', 'history', 'desk'),
      ({ sender }, deleted, asked) => {
        for (const page of ownPages('desk', 'history', 'ai-chat-manager')) {
          // The sender doesn't hear its own change back: one from `history` goes to the other
          // pages on the three routes. The quick client may report a change but is never told of
          // one here.
          if (page !== sender) safeSendToWebContents(page, 'desk:conversations-changed', deleted, asked)
        }
      },
    ),
    listen('history:open', ownPage, async () => {
      await tabs.openActiveTab(null, 'history')
    }),
    // the desk's collector passes on only the events that it knows
    listen('telemetry:relay', anyPage, (_message, event) => void sendToHomePage('telemetry:event', event)),
  ]
}
