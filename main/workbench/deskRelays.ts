/** Small windows hand things to the desk in the first tab, and the main window comes forward. */
import { getBrowserManager, getMainWindow } from '../mainWindow/accessors'
import { logger } from '../log/logger'
import { anyPage, listen, ownPage } from '../messages'
import { quickTools } from '../quickTools/quickTools'
import { mainStore } from '../store/mainStore'
import { ensureDeskAndSendUploadInActiveTab } from '../tabs/openRequests'
import { sendToHomePage } from './homePage'
import { clearSelectedText } from '../selectionTool/selectedText'

export function setupDeskRelays(): void {
  listen('todo:add', ownPage, (_message, todo) => {
    if (mainStore.get('ssoSessionId')) {
      getMainWindow()?.show()
      sendToHomePage('desk:add-todo', todo)
    }
    clearSelectedText()
  })
  listen('agent-dialog:open', ownPage, (_message, agent) => {
    if (!sendToHomePage('desk:agent-dialog', agent)) return
    activateFirstTab()
    bringMainWindowForward()
  })
  listen('question:ask', ownPage, (_message, question) => {
    if (sendToHomePage('desk:question', question)) bringMainWindowForward()
  })
  listen('files:upload-on-desk', ownPage, async (_message, files) => {
    const tabs = getBrowserManager()
    if (tabs) await ensureDeskAndSendUploadInActiveTab(tabs, files)
    activateFirstTab()
    bringMainWindowForward()
  })
  listen('history:open', ownPage, async () => {
    const tabs = getBrowserManager()
    try {
      const tabId = await tabs?.createTab(null, 'history')
      if (tabId !== undefined) tabs?.activateTab(tabId)
    } catch (error) {
      logger.info('Failed to create initial tab:', error)
    }
  })
  // the desk's collector passes on only the events that it knows
  listen('telemetry:relay', anyPage, (_message, event) => void sendToHomePage('telemetry:event', event))
}

function activateFirstTab(): void {
  const tabs = getBrowserManager()
  const home = tabs?.getHomeTab()
  if (home) tabs?.activateTab(home.id)
}

function bringMainWindowForward(): void {
  quickTools.quickClient?.hide()
  getMainWindow()?.show()
}
