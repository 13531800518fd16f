/** A request as it stands before it is sent; `body` is already encoded. */
export interface RequestParts {
  method: string
  address: string
  /** Query text without the "?". */
  query?: string
  body?: BodyInit
}

const numbers = new WeakMap<object, number>()
let count = 0
function numberOf(object: object): number {
  const known = numbers.get(object) ?? ++count
  numbers.set(object, known)
  return known
}

// Contents can't be read without waiting, so a file is known by what the file picker tells about it.
function describe(value: FormDataEntryValue | Blob): string | (string | number)[] {
  if (typeof value === 'string') return value
  if (!(value instanceof File)) return [numberOf(value)]
  const { name, size, lastModified } = value
  return [name, size, lastModified, 'uid' in value ? String(value.uid) : '']
}

function bodyText(body: BodyInit | undefined): string {
  if (body === undefined) return ''
  if (typeof body === 'string') return body
  if (body instanceof URLSearchParams) return body.toString()
  if (body instanceof FormData) return JSON.stringify([...body].map(([name, value]) => [name, describe(value)]))
  if (body instanceof Blob) return JSON.stringify(describe(body))
  if (body instanceof ArrayBuffer || ArrayBuffer.isView(body)) return new TextDecoder('latin1').decode(body)
  return String(numberOf(body))
}

/** Equal for requests that ask for the very same thing. */
export function requestKey({ method, address, query = '', body }: RequestParts): string {
  return [method.toLowerCase(), address, query, bodyText(body)].join('&')
}
