/*
 * Builds a ResumableAnswerStream for tests over a fake fetch. Each request except a cancel takes
 * the next scripted connection, which becomes a Response with an event-stream body, and the spies
 * returned beside the stream show what it reported.
 */
import { vi } from 'vitest'
import { type AnswerStreamOptions, ResumableAnswerStream } from './ResumableAnswerStream'

/** One connection: an HTTP status, or events that come at once. It then ends, or stays open. */
export interface Connection {
  status?: number
  events?: [event: string, data: object][]
  staysOpen?: boolean
}

function respond({ status = 200, events = [], staysOpen = false }: Connection, signal?: AbortSignal | null): Response {
  const text = events.map(([event, data]) => `event: ${event}\ndata: ${JSON.stringify(data)}\n\n`).join('')
  const body = new ReadableStream<Uint8Array>({
    start(controller) {
      controller.enqueue(new TextEncoder().encode(text))
      // An open body sends nothing more until the request is aborted; it then errors with the
      // signal's reason, as a real fetch does.
      if (!staysOpen) controller.close()
      else signal?.addEventListener('abort', () => controller.error(signal.reason))
    },
  })
  return new Response(body, { status })
}

/** A stream whose connections are scripted, in order; `cancelled` is the service's word on a stop. */
export function scriptedStream(connections: Connection[], options: Partial<AnswerStreamOptions> = {}) {
  const calls: string[] = []
  const cancelled = vi.fn(() => Response.json({ code: 0 }))
  const owner = {
    current: vi.fn(() => true),
    onPhase: vi.fn<AnswerStreamOptions['onPhase']>(),
    onState: vi.fn<AnswerStreamOptions['onState']>(),
    onTerminal: vi.fn<AnswerStreamOptions['onTerminal']>(),
    onLegacyFrame: vi.fn<AnswerStreamOptions['onLegacyFrame']>(),
    onLegacyStop: vi.fn(),
    onRecover: vi.fn<NonNullable<AnswerStreamOptions['onRecover']>>(),
  }
  const fetch: typeof globalThis.fetch = async (address, init) => {
    const path = new Request(address).url.split('/').at(-1) ?? ''
    calls.push(path)
    if (path === 'cancel') return cancelled()
    // This empties the caller's own array; once no connection is left, fetch rejects as it would
    // without a network.
    const connection = connections.shift()
    if (!connection) throw new TypeError('Failed to fetch')
    return respond(connection, init?.signal)
  }
  // Options are spread after the spies, so a callback given there replaces the spy inside the
  // stream, and the returned spy stays uncalled.
  const stream = new ResumableAnswerStream({
    chatId: '7',
    baseUrl: 'http://service.test',
    fetch,
    ...owner,
    ...options,
  })
  return { stream, calls, cancelled, ...owner, start: () => stream.start('chat', new FormData()) }
}
