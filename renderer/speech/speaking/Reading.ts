import { eventBus } from '../../shell/eventBus'
import { tell } from '../../shell/host'
import { popups } from '../../shell/popups'
import { onSilence } from './onSilence'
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
/** So many characters tell the language: a Chinese answer may begin with an English title. */
const TELLING = 30

/** One text that is read aloud, whole or while it grows. Whatever else is heard, here or on other pages, falls silent. */
export class Reading {
  private readonly text = new GrowingSpeech()
  private speech: Speech | undefined
  /** Until the voice is known. */
  private beginning = ''
  private isOver = false
  private readonly endWatch: () => void

  constructor(private readonly options: ReadingOptions) {
    eventBus.emit('stopAudio')
    this.endWatch = onSilence(() => this.stop())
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
    this.say(this.text.end(), true)
    if (this.speech) this.speech.finish()
    else this.end()
  }

  stop(): void {
    this.speech?.stop()
    this.end()
  }

  private say(words: string, isEnd = false): void {
    if (this.speech) return this.sayLines(words)
    this.beginning = [this.beginning, words].filter(Boolean).join('\n')
    if (!this.beginning || (this.beginning.length < TELLING && !isEnd)) return
    const { chooseVoice, onChange, speak = speakBySocket } = this.options
    this.speech = speak(chooseVoice(this.beginning), {
      onSound: () => onChange('playing'),
      onEnd: () => this.end(),
      onFailure: () => {
        this.end()
        void popups.message.error('朗读中断了，请检查网络后重试')
      },
    })
    this.sayLines(this.beginning)
  }

  private sayLines(words: string): void {
    for (const line of words.split('\n')) if (line) this.speech?.say(line)
  }

  private end(): void {
    if (this.isOver) return
    this.isOver = true
    this.endWatch()
    this.options.onChange('over')
  }
}
