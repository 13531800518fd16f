/*
 * Opens the recognition socket and the microphone side by side, sends the recorded sound and
 * passes on the text that comes back. Finishing stops the recording but keeps the socket for the
 * last words, while cancelling closes both. Each way to an end sets isOver, which keeps onEnd from
 * being called twice.
 */
import { type RecognitionAnswer, type RecognitionRequest, speechSockets } from '../../../shared/service/speech'
import { parseWithoutNulls } from '../../../shared/nulls'
import { socketAddress } from '../socketAddress'
import { openMicrophone } from './Microphone'

export type ListeningProblem = 'missing' | 'refused' | 'unusable' | 'disconnected'

export interface ListeningEvents {
  /** It records. */
  onStart: () => void
  /** All that was understood so far. */
  onText: (text: string) => void
  /** Nothing comes afterwards. */
  onEnd: (problem?: ListeningProblem) => void
}

export interface Listening {
  /** Records no more; what was said last is still understood. */
  finish: () => void
  /** Ends at once; no event comes afterwards. */
  cancel: () => void
}

export type Listen = (events: ListeningEvents) => Listening

/** How long the last words may take. */
const PATIENCE_MS = 3_000

/** Listens through the service's socket. */
export const listen: Listen = ({ onStart, onText, onEnd }) => {
  const socket = new WebSocket(socketAddress(speechSockets.recognition))
  // Sound recorded while the socket still connects, and the end mark if it comes that early;
  // onopen sends them in order.
  const unsent: (ArrayBuffer | string)[] = []
  let microphone: { close: () => void } | undefined
  let patience: ReturnType<typeof setTimeout> | undefined
  let isOver = false
  let loss: ListeningProblem | undefined

  const cancel = (): void => {
    isOver = true
    clearTimeout(patience)
    microphone?.close()
    socket.close()
  }
  // Without an argument it reports loss, so a microphone that was pulled out is told even after a
  // proper final answer.
  const end = (problem = loss): void => {
    if (isOver) return
    // Must come before onEnd: the socket's own close event then finds isOver set and stays silent.
    cancel()
    onEnd(problem)
  }
  const send = (data: ArrayBuffer | string): void => {
    if (socket.readyState === WebSocket.OPEN) socket.send(data)
    else unsent.push(data)
  }
  socket.onopen = () => {
    for (const data of unsent.splice(0)) socket.send(data)
  }
  socket.onmessage = ({ data }: MessageEvent<string>) => {
    if (isOver) return
    const { text, final } = parseWithoutNulls(data) as RecognitionAnswer
    if (text !== undefined) onText(text)
    if (final) end()
  }
  socket.onclose = () => end('disconnected')

  const finish = (): void => {
    // A set patience means the end mark has gone out already; it must not be sent twice.
    if (isOver || patience) return
    // While the microphone is still opening there is nothing to wait for; start closes it once it
    // arrives.
    if (!microphone) return end()
    microphone.close()
    send(JSON.stringify({ end: true } satisfies RecognitionRequest))
    // A final answer ends it sooner. Without one, 3 seconds of silence count as a broken
    // connection, unless the microphone was lost first.
    patience = setTimeout(() => end(loss ?? 'disconnected'), PATIENCE_MS)
  }
  const loseMicrophone = (): void => {
    loss = 'unusable'
    finish()
  }

  const start = async (): Promise<void> => {
    try {
      microphone = await openMicrophone(send, loseMicrophone)
    } catch (error) {
      return end(problemOf(error))
    }
    // nobody waits for it any more
    if (isOver) microphone.close()
    else onStart()
  }
  void start()
  return { finish, cancel }
}

function problemOf(error: unknown): ListeningProblem {
  const name = error instanceof DOMException ? error.name : ''
  if (name === 'NotFoundError') return 'missing'
  if (name === 'NotAllowedError') return 'refused'
  console.warn('The microphone could not be used', error)
  return 'unusable'
}
