import type { AnswerOf, BodyOf, Endpoint, PathOf, QueryOf } from '../../../shared/service/endpoint'
import { configuration } from '../configuration'
import { request, type ServiceRequest } from './request'

/** A part must be given exactly when the endpoint declares it. */
type Part<Name extends string, Value> = [Value] extends [undefined]
  ? { [N in Name]?: undefined }
  : { [N in Name]: Value }
type Sent<E> = Part<'path', PathOf<E>> & Part<'query', QueryOf<E>> & Part<'body', BodyOf<E>>
type Options = Pick<
  ServiceRequest,
  'headers' | 'timeLimit' | 'signal' | 'mustAnswer' | 'mayBeSignedOut' | 'isEarly' | 'keepalive'
>
type Arguments<E> = Record<never, never> extends Sent<E> ? [sent?: Sent<E> & Options] : [sent: Sent<E> & Options]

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

function encode({ encoding }: Endpoint, body?: object): Pick<ServiceRequest, 'body' | 'headers'> {
  if (!body) return {}
  if (encoding === 'json') return { body: JSON.stringify(body), headers: { 'Content-Type': 'application/json' } }
  return { body: encoding === 'form' ? new URLSearchParams(queryText(body)) : multipart(body) }
}

/** Calls an endpoint. The answer is missing where the whole application responds instead: see `request`. */
export async function call<E extends Endpoint>(
  endpoint: E,
  ...[sent = {} as Sent<E> & Options]: Arguments<E>
): Promise<AnswerOf<E> | undefined> {
  const {
    path = {},
    query,
    body,
    headers,
    ...options
  } = sent as Options & { path?: object; query?: object; body?: object }
  const values = new Map(Object.entries(path))
  const address = endpoint.path.replace(/:(\w+)/g, (_piece, name: string) =>
    encodeURIComponent(String(values.get(name))),
  )
  const encoded = encode(endpoint, body)
  const answer = await request({
    ...options,
    method: endpoint.method,
    address: `${configuration.serviceOrigin}/${address}`,
    query: queryText(query),
    body: encoded.body,
    headers: { ...encoded.headers, ...headers },
  })
  return answer as AnswerOf<E> | undefined
}
