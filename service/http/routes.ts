import type { AnswerOf, Endpoint, Traffic } from '../../shared/service/endpoint'
import type { Call } from './Call'

export interface Route {
  method: string
  /** Without a leading slash; a piece that begins with ":" takes any text, a last piece "*" takes the rest. */
  path: string
  /** The handler reads the body by itself: it may be too large to be held in memory. */
  takesBytes?: boolean
  /** The result travels as `data` of the envelope, unless the handler has answered by itself. */
  answer: (call: Call) => unknown
}

type Reply<T extends Traffic> = [AnswerOf<Endpoint<T>>] extends [undefined] ? void : AnswerOf<Endpoint<T>>

/** Answers an endpoint of the catalogue; its declaration says what must come back. */
export function answers<T extends Traffic>(
  endpoint: Endpoint<T>,
  answer: (call: Call) => Reply<T> | Promise<Reply<T>>,
): Route {
  return { method: endpoint.method, path: endpoint.path, answer }
}

/** Finds the route of a request and adds what stood in the place of its ":name" pieces to the fields. */
export function findRoute(routes: Route[], method: string, path: string) {
  const pieces = path.split('/')
  for (const route of routes) {
    if (route.method !== method) continue
    const found = match(route.path.split('/'), pieces)
    if (found) return { route, found }
  }
  return undefined
}

function match(pattern: string[], pieces: string[]): Record<string, string> | undefined {
  const open = pattern.at(-1) === '*'
  if (open ? pieces.length < pattern.length : pieces.length !== pattern.length) return undefined
  const found: Record<string, string> = {}
  for (const [index, piece] of pattern.entries()) {
    const actual = pieces[index] ?? ''
    if (piece === '*') found.rest = pieces.slice(index).join('/')
    else if (piece.startsWith(':')) found[piece.slice(1)] = actual
    else if (piece !== actual) return undefined
  }
  return found
}
