import { listen, ownPage, programPage, safeSendToWebContents } from '../messages'
import { ownPages } from '../pages'

/** A change of the reading voice reaches every page that may read aloud. */
export function setupVoiceRelay(): void {
  listen('speech:voice-changed', ownPage, (_message, voice) => {
    for (const page of ownPages()) safeSendToWebContents(page, 'speech:voice', voice)
  })
}

/** Only one page reads aloud at a time: who starts, silences the others. */
export function setupSpeechPlaybackExclusivity(): void {
  listen('speech:started', programPage, ({ sender }) => {
    for (const page of ownPages()) {
      if (page !== sender) safeSendToWebContents(page, 'speech:stop')
    }
  })
}
