const BLOCK = 2048

/** Measures how loud one track is. */
export class SoundMeter {
  private readonly context = new AudioContext()
  private readonly script = this.context.createScriptProcessor(BLOCK, 1, 1)
  private mic?: MediaStreamAudioSourceNode
  private instant = 0

  constructor() {
    this.script.addEventListener('audioprocess', ({ inputBuffer }) => {
      const samples = inputBuffer.getChannelData(0)
      this.instant = Math.sqrt(samples.reduce((sum, sample) => sum + sample * sample, 0) / samples.length)
    })
  }

  connectToSource(track: MediaStreamTrack) {
    try {
      this.mic = this.context.createMediaStreamSource(new MediaStream([track]))
      this.mic.connect(this.script)
      // nodes that lead nowhere aren't asked for sound; this one gives silence
      this.script.connect(this.context.destination)
    } catch (error) {
      console.error('soundMeter connectoToSource error: ', error)
    }
  }

  /** 0 to 1, with two decimals. */
  getVolume(): number {
    return Math.round(this.instant * 100) / 100
  }

  /** A page that nobody has touched yet starts without sound. */
  resume() {
    if (this.context.state === 'suspended') void this.context.resume()
  }

  /** For good: a page may have few audio contexts. */
  stop() {
    this.mic?.disconnect()
    this.script.disconnect()
    if (this.context.state !== 'closed') void this.context.close()
  }
}
