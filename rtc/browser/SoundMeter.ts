const BLOCK = 2048

/** Measures how loud one track is. */
export class SoundMeter {
  private readonly context = new AudioContext()
  private readonly analyser = new AnalyserNode(this.context, { fftSize: BLOCK })
  private readonly samples = new Float32Array(BLOCK)
  private mic?: MediaStreamAudioSourceNode

  connectToSource(track: MediaStreamTrack) {
    try {
      this.mic = this.context.createMediaStreamSource(new MediaStream([track]))
      this.mic.connect(this.analyser)
    } catch (error) {
      console.error('soundMeter connectoToSource error: ', error)
    }
  }

  /** Of the last block: 0 to 1, with two decimals. */
  getVolume(): number {
    this.analyser.getFloatTimeDomainData(this.samples)
    const sum = this.samples.reduce((squares, sample) => squares + sample * sample, 0)
    return Math.round(Math.sqrt(sum / BLOCK) * 100) / 100
  }

  /** A page that nobody has touched yet starts without sound. */
  resume() {
    if (this.context.state === 'suspended') void this.context.resume()
  }

  /** For good: a page may have few audio contexts. */
  stop() {
    this.mic?.disconnect()
    if (this.context.state !== 'closed') void this.context.close()
  }
}
