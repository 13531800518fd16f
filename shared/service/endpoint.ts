/** What travels in one call. Everything left out is not sent, or not answered. */
export interface Traffic {
  /** Replaces the ":name" pieces of the path. */
  path?: object
  query?: object
  body?: object
  answer?: unknown
}

/** json: a JSON body; form: a URL-encoded form; multipart: form data, which may hold files. */
export type Encoding = 'json' | 'form' | 'multipart'

export interface Endpoint<T extends Traffic = Traffic> {
  method: 'GET' | 'POST' | 'PUT'
  /** Without the service's origin and without a leading slash. */
  path: string
  encoding: Encoding
  /** Only for the compiler, never set. */
  traffic?: T
}

export function endpoint<T extends Traffic = Record<never, never>>(
  method: Endpoint['method'],
  path: string,
  encoding: Encoding = 'json',
): Endpoint<T> {
  return { method, path, encoding }
}

export type PathOf<E> = E extends Endpoint<infer T> ? (T extends { path: infer P } ? P : undefined) : never
export type QueryOf<E> = E extends Endpoint<infer T> ? (T extends { query: infer Q } ? Q : undefined) : never
export type BodyOf<E> = E extends Endpoint<infer T> ? (T extends { body: infer B } ? B : undefined) : never
export type AnswerOf<E> = E extends Endpoint<infer T> ? (T extends { answer: infer A } ? A : undefined) : never

/** Ids come as numbers and travel back in whatever form a page holds them. */
export type Id = number | string
