import { SPEECH_RATE } from '../../../shared/service/speech'

const PIECE_MS = 100
const PIECE = (SPEECH_RATE * PIECE_MS) / 1_000

/** Runs beside the page's own script. It is loaded from an address of its own, which a file's page can't offer. */
const RECORDER = `registerProcessor('recorder', class extends AudioWorkletProcessor {
  piece = new Int16Array(${PIECE})
  filled = 0
  process([[samples]]) {
    for (const sample of samples ?? []) {
      this.piece[this.filled++] = Math.max(-1, Math.min(1, sample)) * 0x7fff
      if (this.filled < ${PIECE}) continue
      this.port.postMessage(this.piece.buffer, [this.piece.buffer])
      this.piece = new Int16Array(${PIECE})
      this.filled = 0
    }
    return true
  }
})`

/**
 * Records until it is closed: 16-bit samples, 100 ms at a time. `onLost` is called when the microphone is pulled out.
 * Fails as `getUserMedia` does.
 */
export async function openMicrophone(
  onSound: (sound: ArrayBuffer) => void,
  onLost: () => void,
): Promise<{ close: () => void }> {
  const stream = await navigator.mediaDevices.getUserMedia({
    audio: { channelCount: 1, echoCancellation: true, noiseSuppression: true },
  })
  for (const track of stream.getTracks()) track.onended = onLost
  const context = new AudioContext({ sampleRate: SPEECH_RATE })
  const close = (): void => {
    for (const track of stream.getTracks()) track.stop()
    // who gives up while the last words are being understood closes it twice
    if (context.state !== 'closed') void context.close()
  }
  const module = URL.createObjectURL(new Blob([RECORDER], { type: 'text/javascript' }))
  try {
    await context.audioWorklet.addModule(module)
    const recorder = new AudioWorkletNode(context, 'recorder', { numberOfOutputs: 0 })
    recorder.port.onmessage = ({ data }: MessageEvent<ArrayBuffer>) => onSound(data)
    context.createMediaStreamSource(stream).connect(recorder)
  } catch (error) {
    close()
    throw error
  } finally {
    URL.revokeObjectURL(module)
  }
  return { close }
}
