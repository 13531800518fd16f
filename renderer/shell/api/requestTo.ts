/*
 * Builds the request for an endpoint without sending it. The types derive from the endpoint what a
 * caller must pass. At run time the path values fill the placeholders, the filled path picks the
 * origin, and the body is encoded together with the header it needs. Remaining options pass
 * through unchanged.
 */
import type { BodyOf, Endpoint, PathOf, QueryOf } from '../../../shared/service/endpoint'
import { configuration } from '../configuration'
import type { ServiceRequest } from './send'

/** A part must be given exactly when the endpoint declares it. */
type Part<Name extends string, Value> = [Value] extends [undefined]
  ? { [N in Name]?: undefined }
  : { [N in Name]: Value }
type Sent<E> = Part<'path', PathOf<E>> & Part<'query', QueryOf<E>> & Part<'body', BodyOf<E>>
type Options = Omit<ServiceRequest, 'method' | 'address' | 'query' | 'body'>
/**
 * The argument may be left out only where an empty object would satisfy `Sent`, so one required
 * part makes it compulsory.
 */
export type Arguments<E> = Record<never, never> extends Sent<E> ? [sent?: Sent<E> & Options] : [sent: Sent<E> & Options]

/**
 * Drops only undefined and null: { page: 0, tag: null } still yields page=0.
 */
function given(fields: object = {}): [string, unknown][] {
  return Object.entries(fields).filter(([, value]) => value !== undefined && value !== null)
}

function queryText(fields?: object): string {
  return new URLSearchParams(given(fields).map(([name, value]) => [name, String(value)])).toString()
}

function multipart(fields: object): FormData {
  const form = new FormData()
  for (const [name, value] of given(fields)) form.append(name, value instanceof Blob ? value : String(value))
  return form
}

/**
 * JSON keeps null fields, which both form encodings drop. Forms name no content type here, because
 * fetch derives it from the body, including the boundary that multipart needs.
 */
function encode({ encoding }: Endpoint, body?: object): Pick<ServiceRequest, 'body' | 'headers'> {
  if (!body) return {}
  if (encoding === 'json') return { body: JSON.stringify(body), headers: { 'Content-Type': 'application/json' } }
  return { body: encoding === 'form' ? new URLSearchParams(queryText(body)) : multipart(body) }
}

/** The writing editor has a service on a host of its own. */
const originOf = (path: string): string =>
  path.startsWith('vedrix/') ? configuration.editorOrigin : configuration.serviceOrigin

/** The request that asks an endpoint. */
export function requestTo<E extends Endpoint>(
  endpoint: E,
  ...[sent = {} as Sent<E> & Options]: Arguments<E>
): ServiceRequest {
  const {
    path = {},
    query,
    body,
    headers,
    ...options
  } = sent as Options & { path?: object; query?: object; body?: object }
  const values = new Map(Object.entries(path))
  // Encoding keeps a value within its segment: "a/b" for ":id" becomes "a%2Fb".
  const address = endpoint.path.replace(/:(\w+)/g, (_piece, name: string) =>
    encodeURIComponent(String(values.get(name))),
  )
  const encoded = encode(endpoint, body)
  // The caller's headers come last and so win over the encoding's.
  return {
    ...options,
    method: endpoint.method,
    address: `${originOf(address)}/${address}`,
    query: queryText(query),
    body: encoded.body,
    headers: { ...encoded.headers, ...headers },
  }
}
