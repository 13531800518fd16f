import { eventBus } from '../../shell/eventBus'
import { onPush, tell } from '../../shell/host'
import { popups } from '../../shell/popups'
import { GrowingSpeech } from './spokenText'
import { speak as speakBySocket, type Speak, type Speech, type VoiceSettings } from './synthesis'

export type ReadingPhase = 'loading' | 'playing' | 'over'

interface ReadingOptions {
  /** Asked once, when the first words are known. */
  chooseVoice: (words: string) => VoiceSettings
  onChange: (phase: ReadingPhase) => void
  speak?: Speak
}

const PART = 4_000

/** One text that is read aloud, whole or while it grows. Whatever else is heard, here or on other pages, falls silent. */
export class Reading {
  private readonly text = new GrowingSpeech()
  private speech: Speech | undefined
  private isOver = false
  private readonly ends: (() => void)[]

  constructor(private readonly options: ReadingOptions) {
    eventBus.emit('stopAudio')
    const stop = (): void => this.stop()
    window.addEventListener('workbench-surface-hidden', stop)
    this.ends = [
      onPush('speech:stop', stop),
      eventBus.on('stopAudio', stop),
      () => window.removeEventListener('workbench-surface-hidden', stop),
    ]
    tell('speech:started')
    options.onChange('loading')
  }

  feed(text: string): void {
    if (!this.isOver) this.say(this.text.add(text))
  }

  /** A text that is whole. Of a long one the page prepares a part at a time. */
  async readWhole(text: string): Promise<void> {
    for (let start = 0; start < text.length; start += PART) {
      if (start > 0) await new Promise((resolve) => setTimeout(resolve))
      this.feed(text.slice(start, start + PART))
    }
    if (this.isOver) return
    this.finish()
    if (!this.speech) void popups.message.info('这里没有可以朗读的文字')
  }

  /** The text is whole. */
  finish(): void {
    if (this.isOver) return
    this.say(this.text.end())
    if (this.speech) this.speech.finish()
    else this.end()
  }

  stop(): void {
    this.speech?.stop()
    this.end()
  }

  private say(words: string): void {
    if (!words) return
    const { chooseVoice, onChange, speak = speakBySocket } = this.options
    this.speech ??= speak(chooseVoice(words), {
      onSound: () => onChange('playing'),
      onEnd: () => this.end(),
      onFailure: () => {
        this.end()
        void popups.message.error('朗读中断了，请检查网络后重试')
      },
    })
    for (const line of words.split('\n')) this.speech.say(line)
  }

  private end(): void {
    if (this.isOver) return
    this.isOver = true
    for (const end of this.ends) end()
    this.options.onChange('over')
  }
}
