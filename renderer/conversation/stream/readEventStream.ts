import { createParser } from 'eventsource-parser'
import { parseFields } from '../values'
import { StreamRefusal } from './StreamRefusal'
import type { NewLineFrame } from './types'

export interface EventStreamRequest extends RequestInit {
  address: string
  fetch: typeof fetch
  /** May refuse the response by throwing. */
  onOpen: (response: Response) => void
  onFrame: (frame: NewLineFrame & { id?: string }) => void
}

/** Reads server-sent events until the service closes the stream; rejects when the connection breaks. */
export async function readEventStream(request: EventStreamRequest): Promise<void> {
  const { address, fetch, onOpen, onFrame, ...init } = request
  const response = await fetch(address, init)
  if (response.ok && response.headers.get('content-type')?.startsWith('application/json')) {
    throw new StreamRefusal({ code: 0, ...parseFields(await response.text()) })
  }
  onOpen(response)
  if (!response.body) return
  const parser = createParser({ onEvent: ({ event = 'message', data, id }) => onFrame({ event, data, id }) })
  // a piece may end within a character
  const decoder = new TextDecoder()
  const reader = response.body.getReader()
  for (let piece = await reader.read(); !piece.done; piece = await reader.read()) {
    parser.feed(decoder.decode(piece.value, { stream: true }))
  }
}
