import { noteOriginal } from '../streams/devicesInUse'
import type { LocalStream } from '../streams/LocalStream'
import type { BeautyParams } from './BeautyPicture'
import type { BeautyRequest } from './beautyWorker'
// oxlint-disable-next-line import/default -- the build makes it
import BeautyWorker from './beautyWorker?worker&inline'

interface Treatment {
  camera: MediaStreamTrack
  processed: MediaStreamTrack
  worker: Worker
}

/** Puts a treated copy of the camera's track into a stream, and the camera's own back when nothing is to be done. */
export class BeautyFilter {
  stream?: LocalStream
  private treatment?: Treatment

  constructor(private params: BeautyParams) {}

  /** Throws for a stream without a video track. */
  generateStream(stream: LocalStream): LocalStream {
    const track = stream.getVideoTrack()
    if (!track) throw new Error('Your localStream does not contain video track.')
    // treated already: a reset would end its camera
    if (this.holds(track)) return stream
    this.reset()
    this.generateTrack(track)
    this.stream = stream
    this.enable()
    return stream
  }

  private generateTrack(camera: MediaStreamTrack): MediaStreamTrack {
    const { readable: input } = new MediaStreamTrackProcessor({ track: camera })
    const processed = new MediaStreamTrackGenerator({ kind: 'video' })
    noteOriginal(processed, camera)
    const output = processed.writable
    const worker = new BeautyWorker()
    const treatment = { camera, processed, worker }
    worker.addEventListener('message', () => endTracks(treatment))
    this.treatment = treatment
    this.send({ type: 'params', params: this.params })
    this.send({ type: 'start', input, output }, input, output)
    return processed
  }

  private enable() {
    const current = this.stream?.getVideoTrack()
    // another picture has taken its place: the camera must not come back by itself
    if (!this.treatment || !current || !this.holds(current)) return
    const { camera, processed } = this.treatment
    const isIdle = this.isIdle()
    this.stream?.replaceTrack(isIdle ? camera : processed)
    // a mute holds for the treated picture: behind a disabled camera it would stay black
    if (!isIdle) camera.enabled = true
  }

  setParams(params: BeautyParams) {
    const wasIdle = this.isIdle()
    this.params = params
    this.send({ type: 'params', params })
    if (this.isIdle() !== wasIdle) this.enable()
  }

  /** Whether this is the camera that is treated, or the outcome. */
  holds(track: MediaStreamTrack): boolean {
    return track === this.treatment?.camera || track === this.treatment?.processed
  }

  /** Ends both tracks; the worker ends with them. */
  reset() {
    if (this.treatment) endTracks(this.treatment)
    this.treatment = undefined
  }

  private isIdle() {
    return Object.values(this.params).every((value) => value === 0)
  }

  private send(request: BeautyRequest, ...transfer: Transferable[]) {
    this.treatment?.worker.postMessage(request, transfer)
  }
}

function endTracks({ camera, processed }: Treatment) {
  camera.stop()
  processed.stop()
}
