/**
 * Sockets for speech, relative to the service's address. Sound travels as binary frames of 16-bit samples, one channel,
 * little-endian.
 */
export const speechSockets = {
  /**
   * With the query `vcn` (a voice), `speed` (1 is the usual one), `resource` where the voice needs one, and `story` (an
   * answer's id) where its persons speak with voices of their own.
   */
  synthesis: 'speech/synthesis',
  /** Takes sound in pieces of 100 ms. */
  recognition: 'speech/recognition',
} as const

export const SPEECH_RATE = 16_000

/** Any number of texts, then the end. The sound of all is followed by `SynthesisEnd`. */
export type SynthesisRequest = { text: string } | { end: true }
export interface SynthesisEnd {
  done: true
}

/** Comes after the last piece of sound. */
export interface RecognitionRequest {
  end: true
}
/** All that was understood so far. */
export interface RecognitionAnswer {
  text?: string
  final?: boolean
}
