import { listen, ownPage, programPage, safeSendToWebContents } from '../messages'
import { ownPages } from '../pages'

export function installSpeech(): void {
  // a change of the reading voice reaches every page that may read aloud
  listen('speech:voice-changed', ownPage, (_message, voice) => {
    for (const page of ownPages()) safeSendToWebContents(page, 'speech:voice', voice)
  })

  // only one page reads aloud at a time: who starts, silences the others
  listen('speech:started', programPage, ({ sender }) => {
    for (const page of ownPages()) {
      if (page !== sender) safeSendToWebContents(page, 'speech:stop')
    }
  })
}
