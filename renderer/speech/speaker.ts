/**
 * What reads answers aloud. The chat tells it of every answer that comes; whether it speaks is its own and the user's
 * choice. A finished answer is read by the same calls: its start, its whole text, its end.
 */
export interface Speaker {
  start: (answer: { sid: string; language?: string; isRunning: boolean }) => void
  /** What has come since. */
  feedText: (text: string) => void
  /** The text is whole. Answers of the older protocol have their id only now. */
  finish: (sid: string) => void
  stop: () => void
}
