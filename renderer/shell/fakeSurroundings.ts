/** Host and service as tests of pages need them: both answer what the test says and remember what they were told. */
import type { Arguments, Notices, Pushes, Requests } from '../../shared/channels'
import type { MessageCallback, PageChannel } from '../../shared/bridgeObjects'

type Sent = Notices & Requests

/** @param answers by the request's name */
export function fakeHost(answers: { [K in keyof Requests]?: Requests[K] } = {}) {
  const told: [string, ...unknown[]][] = []
  const listeners = new Map<string, Set<MessageCallback>>()
  const channel: PageChannel = {
    send: (name, ...values) => void told.push([name, ...values]),
    invoke: async (name, ...values) => {
      told.push([name, ...values])
      const answer = answers[name as keyof Requests] as ((...values: unknown[]) => unknown) | undefined
      return answer?.(...values)
    },
    receive: (name, callback) => {
      const heard = listeners.get(name) ?? new Set()
      listeners.set(name, heard.add(callback))
      return () => heard.delete(callback)
    },
    removeListener: (name, callback) => void listeners.get(name)?.delete(callback),
    getStoreValue: async (_key, fallback) => fallback,
  }
  window.pageChannel = channel
  return {
    /** The last values that came under the name. */
    heard: <K extends keyof Sent>(name: K) =>
      told.findLast(([known]) => known === name)?.slice(1) as Arguments<Sent[K]>,
    push: <K extends keyof Pushes>(name: K, ...values: Arguments<Pushes[K]>): void => {
      for (const callback of listeners.get(name) ?? []) callback({}, ...values)
    },
  }
}

type Answer = (body: Record<string, unknown>) => unknown

/** @param answers by the end of the path; a thrown error is a refusal of the service, with its `code` if it has one */
export function fakeService(answers: Record<string, Answer>): void {
  window.fetch = async (address, init) => {
    const { pathname, searchParams } = new URL(address instanceof Request ? address.url : address)
    const answer = Object.entries(answers).find(([path]) => pathname.endsWith(path))?.[1]
    const sent = init?.body
    const fields = sent instanceof FormData || sent instanceof URLSearchParams ? sent : searchParams
    const body = typeof sent === 'string' ? JSON.parse(sent) : Object.fromEntries(fields)
    try {
      const data = await answer?.(body)
      init?.signal?.throwIfAborted()
      return Response.json({ code: 0, desc: '', data })
    } catch (error) {
      if (init?.signal?.aborted) throw error
      return Response.json({ code: (error as { code?: number }).code ?? 500, desc: String(error) })
    }
  }
}
