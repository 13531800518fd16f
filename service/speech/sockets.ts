import type { Server } from 'node:http'
import { WebSocket, WebSocketServer } from 'ws'
import {
  type RecognitionAnswer,
  SPEECH_RATE,
  speechSockets,
  type SynthesisEnd,
  type SynthesisRequest,
} from '../../shared/service/speech'
import { takeFault } from '../control/faults'
import { withNulls } from '../control/nulls'
import { addressOf, isFromThisMachine } from '../http/crossOrigin'

const MS_PER_CHARACTER = 60
const BYTES_PER_SECOND = SPEECH_RATE * 2
/** Code of a socket that closes because of what it was sent. */
const UNREADABLE = 1003
const HEARD = ['今天', '天气', '怎么样']
const SECONDS_PER_WORD = 0.5
/** No voice of the application speaks slower. */
const SLOWEST = 0.5
/** In characters: a text's sound is made whole. */
const LONGEST_TEXT = 10_000
/** In bytes. */
const LARGEST_MESSAGE = 64 * 1024
/** Sound that the caller hasn't fetched yet, in bytes. */
const MOST_WAITING = 64 * 1024 * 1024
/** In samples; the sound begins and ends so softly. */
const FADE = 800

const SERVED = new Map<string, (client: WebSocket, query: URLSearchParams) => void>([
  [speechSockets.synthesis, speak],
  [speechSockets.recognition, listen],
])

/** Speaks and listens on the service's own port. */
export function openSpeechSockets(server: Server) {
  const sockets = new WebSocketServer({ noServer: true, maxPayload: LARGEST_MESSAGE })
  server.on('upgrade', (request, socket, head) => {
    if (!isFromThisMachine(request)) return void socket.destroy()
    const url = addressOf(request)!
    const path = url.pathname.slice(1)
    const fault = takeFault(path)
    const serve = SERVED.get(path)
    if (!serve || fault?.drop) return void socket.destroy()
    sockets.handleUpgrade(request, socket, head, (client) => {
      client.on('error', (error) => console.warn(`${path}:`, error.message))
      serve(client, url.searchParams)
    })
  })
}

/** A soft tone as long as the text would take to say; each voice has a pitch of its own. */
function speak(client: WebSocket, query: URLSearchParams) {
  const speed = Math.max(Number(query.get('speed')) || 1, SLOWEST)
  const voice = query.get('vcn') ?? ''
  const pitch = 180 + (Buffer.from(voice).reduce((sum, byte) => sum + byte, 0) % 12) * 15
  // in a story, what stands in quotation marks is said by somebody else
  const partsOf = (text: string): string[] => (query.has('story') ? text.split(/(“[^”]*”)/) : [text])
  client.on('message', (data: Buffer) => {
    // what came with the last message still arrives after the end
    if (client.readyState !== WebSocket.OPEN) return
    const request = readRequest(data.toString())
    if (!request) return client.close(UNREADABLE)
    if (client.bufferedAmount > MOST_WAITING) return client.terminate()
    if ('text' in request) {
      for (const part of partsOf(request.text))
        client.send(toneFor(part, speed, part.startsWith('“') ? pitch * 1.5 : pitch))
      return
    }
    client.send(JSON.stringify({ done: true } satisfies SynthesisEnd))
  })
}

function readRequest(text: string): SynthesisRequest | undefined {
  try {
    const request = JSON.parse(text) as SynthesisRequest
    if (!('text' in request)) return request
    return typeof request.text === 'string' && request.text.length <= LONGEST_TEXT ? request : undefined
  } catch {
    return undefined
  }
}

function toneFor(text: string, speed: number, pitch: number): Buffer {
  const count = Math.round((text.length * MS_PER_CHARACTER * SPEECH_RATE) / 1_000 / speed)
  const sound = Buffer.alloc(count * 2, wavesOf(pitch))
  for (let step = 0; step < Math.min(FADE, count / 2); step++) {
    for (const place of [step * 2, (count - 1 - step) * 2])
      sound.writeInt16LE(Math.round((sound.readInt16LE(place) * step) / FADE), place)
  }
  return sound
}

/** Two seconds, in which waves of every pitch here come out whole: a long text repeats them. */
function wavesOf(pitch: number): Buffer {
  const waves = Buffer.alloc(BYTES_PER_SECOND * 2)
  for (let index = 0; index < waves.length / 2; index++)
    waves.writeInt16LE(Math.round(2_500 * Math.sin((2 * Math.PI * pitch * index) / SPEECH_RATE)), index * 2)
  return waves
}

/** Whatever is said, it understands one word each half second. */
function listen(client: WebSocket) {
  let bytes = 0
  let told = 0
  const tell = (answer: RecognitionAnswer) => client.send(JSON.stringify(withNulls('RecognitionAnswer', answer)))
  client.on('message', (data: Buffer, isBinary) => {
    const words = () => HEARD.slice(0, Math.floor(bytes / BYTES_PER_SECOND / SECONDS_PER_WORD))
    if (!isBinary) return tell({ text: words().join(''), final: true })
    bytes += data.length
    if (words().length > told) tell({ text: words().join('') })
    told = words().length
  })
}
