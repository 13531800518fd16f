import type { Speaker } from '../../speech'

/** Hands a growing answer to the speaker, piece by piece. */
export class SpokenAnswer {
  private text = ''
  private state: 'silent' | 'speaking' | 'over' = 'silent'

  constructor(private readonly speaker: Speaker | undefined) {
    speaker?.expect()
  }

  /** @param text as far as it has come */
  follow(text: string, sid = ''): void {
    if (!this.speaker || this.state === 'over' || this.text.startsWith(text)) return
    if (this.state === 'silent') this.speaker.start(sid)
    this.state = 'speaking'
    this.speaker.feedText(continuationOf(this.text, text))
    this.text = text
  }

  /** @param text the whole answer: its last words may not have been shown before */
  finish(text: string, sid = ''): void {
    this.follow(text, sid)
    if (this.state === 'speaking') this.speaker?.finish(sid)
    this.state = 'over'
  }

  /** Also silences an answer that was read before. */
  stop(): void {
    this.speaker?.stop()
    this.state = 'over'
  }
}

/** What is to be said after the former text. Where that was changed, the changed sentence is said anew. */
function continuationOf(former: string, text: string): string {
  if (text.startsWith(former)) return text.slice(former.length)
  let same = 0
  while (former[same] === text[same]) same++
  const start = text.slice(0, same).search(/(?<![^。！？\n])[^。！？\n]*$/)
  return `\n${text.slice(start)}`
}
