import { webContents } from 'electron'
import { getBrowserManager } from '../mainWindow/accessors'
import { listen, ownPage, programPage, safeSendToWebContents } from '../messages'
import { isRendererPage } from '../pages'
import { getQuickClientWindow } from '../quickTools/quickTools'

/** A change of the reading voice reaches every page that may read aloud. */
export function setupVoiceRelay(): void {
  listen('speech:voice-changed', ownPage, (_message, voice) => {
    const tabs = getBrowserManager()
    const pages = (tabs?.getTabs() ?? []).map(({ id }) => tabs?.getTabView(id)?.webContents)
    for (const page of [getQuickClientWindow()?.webContents, ...pages]) {
      if (page && !page.isDestroyed()) safeSendToWebContents(page, 'speech:voice', voice)
    }
  })
}

/** Only one page reads aloud at a time: who starts, silences the others. */
export function setupSpeechPlaybackExclusivity(): void {
  listen('speech:started', programPage, ({ sender }) => {
    for (const page of webContents.getAllWebContents()) {
      if (page !== sender && isRendererPage(page)) safeSendToWebContents(page, 'speech:stop')
    }
  })
}
