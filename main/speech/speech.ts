import type { WebContents } from 'electron'
import { listen, ownPage, programPage, safeSendToWebContents } from '../messages'
import { ownPages } from '../pages'

/** For pages that nobody sees any more: they neither read aloud nor play nor listen. */
export function silence(...pages: WebContents[]): void {
  for (const page of pages) safeSendToWebContents(page, 'speech:stop')
}

export function installSpeech(): void {
  // a change of the reading voice reaches every page that may read aloud
  listen('speech:voice-changed', ownPage, (_message, voice) => {
    for (const page of ownPages()) safeSendToWebContents(page, 'speech:voice', voice)
  })

  // only one page reads aloud, plays or listens at a time: who starts, silences the others
  listen('speech:started', programPage, ({ sender }) => {
    silence(...ownPages().filter((page) => page !== sender))
  })
}
