export interface SpeechNotices {
  /** A page reads aloud, plays or listens: the others fall silent. */
  'speech:started': () => void
  'speech:voice-changed': (voice: unknown) => void
}
export interface SpeechPushes {
  'speech:stop': () => void
  'speech:voice': (voice: unknown) => void
}
