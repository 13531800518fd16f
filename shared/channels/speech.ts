export interface SpeechNotices {
  /** Only one page reads aloud at a time. */
  'speech:started': () => void
  'speech:voice-changed': (voice: unknown) => void
}
export interface SpeechPushes {
  'speech:stop': () => void
  'speech:voice': (voice: unknown) => void
}
