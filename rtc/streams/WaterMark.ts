/** So many pictures a second at most: a shared screen rarely changes faster. */
const FRAME_MS = 1000 / 15

/** A copy of a video track with a picture laid over it. */
export class WaterMark {
  readonly stream: MediaStream
  private readonly video = document.createElement('video')
  private readonly canvas = document.createElement('canvas')
  private readonly context = this.canvas.getContext('2d')!
  private request = 0
  private timer = 0
  private lastDrawn = 0

  constructor(
    track: MediaStreamTrack,
    private readonly image: CanvasImageSource,
  ) {
    this.stream = this.canvas.captureStream()
    this.video.muted = true
    this.setTrack(track)
    this.awaitFrame()
  }

  setTrack(track: MediaStreamTrack) {
    this.video.srcObject = new MediaStream([track])
    // by call: what merely may start by itself is halted outside the page. It ends with the next track.
    this.video.play().catch(() => {})
  }

  stop() {
    clearTimeout(this.timer)
    this.video.cancelVideoFrameCallback(this.request)
    this.video.srcObject = null
    for (const track of this.stream.getTracks()) track.stop()
  }

  private awaitFrame() {
    this.request = this.video.requestVideoFrameCallback(() => {
      const wait = this.lastDrawn + FRAME_MS - performance.now()
      this.timer = Number(setTimeout(() => this.draw(), wait))
    })
  }

  private draw() {
    const { canvas, context, video } = this
    const { videoWidth: width, videoHeight: height } = video
    if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height })
    context.drawImage(video, 0, 0, width, height)
    context.drawImage(this.image, 0, 0, width, height)
    this.lastDrawn = performance.now()
    this.awaitFrame()
  }
}
