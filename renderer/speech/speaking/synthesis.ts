import { speechSockets, type SynthesisRequest } from '../../../shared/service/speech'
import { socketAddress } from '../socketAddress'
import { SoundPlayer } from './SoundPlayer'

export interface VoiceSettings {
  vcn: string
  resource?: string
  /** From 0 to 100; 50 is the usual one. */
  speed: number
  /** An answer whose persons have voices of their own; the chosen one tells the rest. */
  story?: string
}

export interface SpeechEvents {
  /** The first sound is there. */
  onSound: () => void
  /** Everything has been heard. */
  onEnd: () => void
  onFailure: () => void
}

/** A voice at work. It says texts in the order in which they come. */
export interface Speech {
  say: (text: string) => void
  /** Nothing more will come. */
  finish: () => void
  /** Silence at once; no event comes afterwards. */
  stop: () => void
}

export type Speak = (voice: VoiceSettings, events: SpeechEvents) => Speech

/** How many seconds of sound are fetched before they are heard: a long report would fill the memory. */
const SECONDS_AHEAD = 20
const SEND_INTERVAL_MS = 100
/** How long a text may wait for its sound while nothing is heard. */
const PATIENCE_MS = 15_000

/** Half the usual pace at 0, twice at 100. */
const paceOf = (speed: number): number => 2 ** ((speed - 50) / 50)

/** Speaks through the service's socket. */
export const speak: Speak = ({ vcn, resource, speed, story }, { onSound, onEnd, onFailure }) => {
  const query = { vcn, speed: paceOf(speed).toFixed(2), ...(resource && { resource }), ...(story && { story }) }
  const socket = new WebSocket(socketAddress(speechSockets.synthesis, query))
  socket.binaryType = 'arraybuffer'
  const waiting: SynthesisRequest[] = []
  let isWhole = false
  let isSilent = true
  let isAwaited = false
  let silentSince = performance.now()
  let ending: ReturnType<typeof setTimeout> | undefined

  const stop = (): void => {
    clearInterval(sending)
    clearTimeout(ending)
    socket.onmessage = socket.onclose = null
    socket.close()
    player.close()
  }
  const player = new SoundPlayer(() => {
    stop()
    onEnd()
  })
  const fail = (): void => {
    stop()
    onFailure()
  }
  const sendNext = (): void => {
    if (socket.readyState !== WebSocket.OPEN || player.secondsAhead > SECONDS_AHEAD) return
    const request = waiting.shift()
    if (!request) return
    isAwaited = true
    socket.send(JSON.stringify(request))
  }
  /** A network that is lost doesn't always tell. */
  const watch = (): void => {
    const isExpected = (isAwaited || waiting.length > 0) && player.secondsAhead <= 0
    if (!isExpected) silentSince = performance.now()
    else if (performance.now() - silentSince > PATIENCE_MS) fail()
  }
  const sending = setInterval(() => {
    sendNext()
    watch()
  }, SEND_INTERVAL_MS)
  socket.onopen = sendNext
  socket.onmessage = ({ data }: MessageEvent<string | ArrayBuffer>) => {
    isAwaited = false
    if (typeof data === 'string') {
      isWhole = true
      player.finish()
      return
    }
    player.add(data)
    if (isSilent) onSound()
    isSilent = false
  }
  socket.onclose = () => {
    clearInterval(sending)
    // what has come is heard first
    if (!isWhole) ending = setTimeout(fail, player.secondsAhead * 1_000)
  }
  return { say: (text) => waiting.push({ text }), finish: () => waiting.push({ end: true }), stop }
}
