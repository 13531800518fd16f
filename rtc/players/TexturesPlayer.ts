import type { DrawingRefusal, DrawingRequest } from './drawingWorker'
// oxlint-disable-next-line import/default -- the build makes it
import DrawingWorker from './drawingWorker?worker&inline'
import { hasWebGl, showMissingWebGl } from './missingWebGl'
import { followBackground, type VirtualBackground } from './virtualBackground'

interface TexturesPlayerOptions {
  /** The player box. */
  div: HTMLElement
  track: MediaStreamTrack
  objectFit: string
  virtualBackground?: VirtualBackground
  /** Draws the background into the picture instead of showing it behind the canvas. */
  virtualBackgroundMix: boolean
  /** Follows the size of the box by itself. */
  isEleLisenter: boolean
  log: { warn: (message: string, ...more: unknown[]) => void }
}

/** Shows video whose frames carry a mask: the person stands cut out before whatever lies behind the canvas. */
export class TexturesPlayer {
  readonly canvas = document.createElement('canvas')
  private readonly worker?: Worker
  private readonly undo: (() => void)[] = []

  constructor(private readonly options: TexturesPlayerOptions) {
    const { div, track, objectFit, virtualBackground, virtualBackgroundMix, isEleLisenter, log } = options
    const { canvas } = this
    Object.assign(canvas, this.size())
    canvas.style.cssText = `width: 100%; height: 100%; object-fit: ${objectFit};`
    div.append(canvas)
    if (!hasWebGl()) {
      this.handleRefusal({ context: false, message: '' })
      return
    }

    const mixed = virtualBackground !== undefined && virtualBackgroundMix
    this.worker = this.startWorker()
    if (!this.worker) return
    const offscreen = canvas.transferControlToOffscreen()
    this.send({ type: 'start', canvas: offscreen, mixed }, offscreen)
    this.setTrack(track)
    if (mixed) {
      const show = (picture: VideoFrame) => this.send({ type: 'background', picture }, picture)
      const fail = () => log.warn('Failed to load the virtual background')
      this.undo.push(followBackground(virtualBackground, { show, fail }))
    }
    this.showPageBackground()

    if (isEleLisenter) {
      const observer = new ResizeObserver(() => this.resize())
      observer.observe(div)
      this.undo.push(() => observer.disconnect())
    }
  }

  /** A page's policy may forbid workers like this one: browsers throw then, or raise an error without a text. */
  private startWorker(): Worker | undefined {
    const forbid = () => this.handleRefusal({ context: false, message: 'the policy of this page forbids the worker' })
    try {
      const worker = new DrawingWorker()
      worker.addEventListener('message', ({ data }: MessageEvent<DrawingRefusal>) => this.handleRefusal(data))
      worker.addEventListener('error', ({ message }) => {
        if (message) this.options.log.warn('Failed to draw', message)
        else forbid()
      })
      return worker
    } catch {
      forbid()
      return undefined
    }
  }

  setTrack(track: MediaStreamTrack) {
    if (!this.worker) return
    const { readable } = new MediaStreamTrackProcessor({ track })
    this.send({ type: 'frames', frames: readable }, readable)
  }

  resize() {
    this.send({ type: 'size', ...this.size() })
  }

  /** Of the box; nothing can be read of an empty canvas. */
  private size() {
    const { clientWidth, clientHeight } = this.options.div
    return { width: Math.max(clientWidth, 1), height: Math.max(clientHeight, 1) }
  }

  mute() {
    this.send({ type: 'show', shown: false })
    this.canvas.style.background = ''
  }

  unmute() {
    this.send({ type: 'show', shown: true })
    this.showPageBackground()
  }

  stop() {
    for (const undo of this.undo.splice(0)) undo()
    this.send({ type: 'end' })
    this.canvas.remove()
  }

  /** A picture that isn't mixed in costs no drawing: the page shows it behind the canvas. */
  private showPageBackground() {
    const { virtualBackground, virtualBackgroundMix } = this.options
    if (virtualBackground && !virtualBackgroundMix)
      this.canvas.style.background = `url(${JSON.stringify(virtualBackground.src)}) 0 0 / cover no-repeat`
  }

  private handleRefusal({ context, message }: DrawingRefusal) {
    const { div, log } = this.options
    if (context) return log.warn('Failed to initialize shaders', message)
    log.warn('Failed to get the rendering context for webgl')
    const notice = showMissingWebGl(div, message)
    this.undo.push(() => notice.remove())
  }

  private send(request: DrawingRequest, ...transfer: Transferable[]) {
    this.worker?.postMessage(request, transfer)
  }
}
