import type { Speaker } from '../../speech'

/** Hands a growing answer to the speaker, piece by piece. */
export class SpokenAnswer {
  private text = ''
  private state: 'silent' | 'speaking' | 'over' = 'silent'

  constructor(private readonly speaker: Speaker | undefined) {}

  /** @param text as far as it has come */
  follow(text: string, sid = ''): void {
    if (!this.speaker || this.state === 'over' || text === this.text) return
    if (this.state === 'silent') this.speaker.start(sid)
    this.state = 'speaking'
    // a text that was replaced can't be taken back: the new one is spoken from where it is longer
    this.speaker.feedText(text.slice(this.text.length))
    this.text = text
  }

  finish(sid = ''): void {
    if (this.state === 'speaking') this.speaker?.finish(sid)
    this.state = 'over'
  }

  /** Also silences an answer that was read before. */
  stop(): void {
    this.speaker?.stop()
    this.state = 'over'
  }
}
