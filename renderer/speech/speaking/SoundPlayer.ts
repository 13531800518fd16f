/*
 * Turns 16-bit samples into buffers and schedules each on the audio clock where the one before
 * ends. add moves that end forward and counts the piece as unheard; onEnd is called once finish
 * has come and no piece is left unheard.
 */
import { SPEECH_RATE } from '../../../shared/service/speech'

/** Plays pieces of sound one after another, without a gap. */
export class SoundPlayer {
  private readonly context = new AudioContext({ sampleRate: SPEECH_RATE })
  /** When the last piece ends, on the context's clock. */
  private end = 0
  private unheard = 0
  private isWhole = false

  constructor(private readonly onEnd: () => void) {}

  get secondsAhead(): number {
    return this.end - this.context.currentTime
  }

  /** @param sound 16-bit samples */
  add(sound: ArrayBuffer): void {
    // An odd last byte is dropped: 9 bytes give 4 samples.
    const samples = new Int16Array(sound, 0, Math.floor(sound.byteLength / 2))
    if (samples.length === 0) return
    const buffer = this.context.createBuffer(1, samples.length, SPEECH_RATE)
    const channel = buffer.getChannelData(0)
    for (let index = 0; index < samples.length; index++) channel[index] = samples[index]! / 0x8000
    const source = this.context.createBufferSource()
    source.buffer = buffer
    source.connect(this.context.destination)
    source.onended = () => {
      this.unheard--
      this.endWhenHeard()
    }
    this.unheard++
    // After a pause the end lies in the past, so the piece starts now instead.
    const start = Math.max(this.end, this.context.currentTime)
    source.start(start)
    this.end = start + buffer.duration
  }

  /** Nothing more will come. */
  finish(): void {
    this.isWhole = true
    this.endWhenHeard()
  }

  close(): void {
    // An ended event that arrives after closing can't call onEnd any more.
    this.isWhole = false
    if (this.context.state !== 'closed') void this.context.close()
  }

  private endWhenHeard(): void {
    if (this.isWhole && this.unheard === 0) this.onEnd()
  }
}
