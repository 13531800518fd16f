/**
 * Values as JSON text, as far as the shell's messages carry them: what structured cloning takes, save for objects that
 * only live in a page. Runs in the host and in pages.
 */
type Json = null | boolean | number | string | Json[] | { [key: string]: Json }

/** What JSON can't say is marked by the key "$"; an object that has such a key itself is wrapped too. */
type Marked =
  | { $: 'undefined' }
  | { $: 'bigint' | 'number' | 'buffer'; value: string }
  | { $: 'date'; value: number }
  | { $: 'regexp'; source: string; flags: string }
  | { $: 'map' | 'set'; value: Json[] }
  | { $: 'error'; name: string; message: string; stack: string }
  | { $: 'view'; type: string; value: string }
  | { $: 'object'; value: { [key: string]: Json } }

const REFUSED = 'An object could not be cloned.'
/**
 * The classes that an error gets back by its name; an 'AbortError', for instance, arrives as a
 * plain Error with its message and stack.
 */
const ERROR_TYPES: Record<string, new (message: string) => Error> = {
  TypeError,
  RangeError,
  SyntaxError,
  ReferenceError,
}

/**
 * Even a bare `undefined` gives text, `{"$":"undefined"}`, where `JSON.stringify` alone would
 * return undefined.
 */
export const pack = (value: unknown): string => JSON.stringify(encode(value, []))
export const unpack = (text: string): unknown => decode(JSON.parse(text) as Json)

/**
 * `parents` holds the objects on the way from the root down to this value, not all that were met
 * so far. So one object may stand twice side by side, and is then written twice, while one that
 * contains itself is refused before the recursion could run without end.
 */
function encode(value: unknown, parents: object[]): Json {
  if (value === undefined) return mark({ $: 'undefined' })
  if (typeof value === 'bigint') return mark({ $: 'bigint', value: String(value) })
  // This must come before numbers pass as they are: -0 is finite, and JSON would write it as 0.
  // `Number('-0')` brings the sign back.
  if (Object.is(value, -0)) return mark({ $: 'number', value: '-0' })
  // JSON would turn NaN and the infinities into null.
  if (typeof value === 'number' && !Number.isFinite(value)) return mark({ $: 'number', value: String(value) })
  if (typeof value === 'function' || typeof value === 'symbol') throw new Error(REFUSED)
  if (value === null || typeof value !== 'object') return value as Json
  if (parents.includes(value)) throw new Error(REFUSED)
  // Each level gets a new list instead of adding to a shared one, so siblings don't count as each
  // other's parents.
  return encodeObject(value, (part) => encode(part, [...parents, value]))
}

const mark = (marked: Marked): Json => marked

function encodeObject(value: object, part: (value: unknown) => Json): Json {
  // `Array.from` also visits holes, so `[1, , 3]` gets a marked undefined in the middle, where
  // `map` would leave the hole and JSON would write null.
  if (Array.isArray(value)) return Array.from(value, part)
  if (ArrayBuffer.isView(value)) {
    // Only the stretch that the view covers is sent: two bytes seen in a buffer of a thousand
    // travel as two bytes.
    const bytes = new Uint8Array(value.buffer, value.byteOffset, value.byteLength)
    return mark({ $: 'view', type: typeOf(value), value: toBase64(bytes) })
  }
  // an object of another frame or world is no instance of this one's classes
  switch (typeOf(value)) {
    case 'Date':
      return mark({ $: 'date', value: (value as Date).getTime() })
    case 'RegExp':
      return mark({ $: 'regexp', source: (value as RegExp).source, flags: (value as RegExp).flags })
    case 'Map':
      // A map yields pairs, and `part` encodes each as an array of two, so that keys may be
      // objects too.
      return mark({ $: 'map', value: Array.from(value as Map<unknown, unknown>, part) })
    case 'Set':
      return mark({ $: 'set', value: Array.from(value as Set<unknown>, part) })
    case 'Error': {
      const { name, message, stack = '' } = value as Error
      return mark({ $: 'error', name, message, stack })
    }
    case 'ArrayBuffer':
      return mark({ $: 'buffer', value: toBase64(new Uint8Array(value as ArrayBuffer)) })
    case 'Object': {
      const object = Object.fromEntries(Object.entries(value).map(([key, entry]) => [key, part(entry)]))
      // `{ $: 'date', value: 'not a date' }` becomes the value of a mark 'object'; without this
      // wrapping `decode` would take it for a date.
      return '$' in object ? mark({ $: 'object', value: object }) : object
    }
    default:
      throw new Error(REFUSED)
  }
}

/**
 * Cuts '[object Date]' down to 'Date': eight characters in front, one at the end. An instance of
 * an ordinary class gives 'Object', so it is sent by its own enumerable properties and arrives as
 * a plain object.
 */
const typeOf = (value: object): string => Object.prototype.toString.call(value).slice(8, -1)

function decode(json: Json): unknown {
  if (json === null || typeof json !== 'object') return json
  if (Array.isArray(json)) return json.map(decode)
  // In text from `pack` a "$" at this place is always a mark, since objects with such a key of
  // their own were wrapped.
  return '$' in json ? decodeMarked(json as Marked) : decodeObject(json)
}

const decodeObject = (json: { [key: string]: Json }): object =>
  Object.fromEntries(Object.entries(json).map(([key, value]) => [key, decode(value)]))

function decodeMarked(json: Marked): unknown {
  switch (json.$) {
    case 'undefined':
      return undefined
    case 'bigint':
      return BigInt(json.value)
    case 'number':
      return Number(json.value)
    case 'date':
      return new Date(json.value)
    case 'regexp':
      return new RegExp(json.source, json.flags)
    case 'map':
      return new Map(json.value.map(decode) as [unknown, unknown][])
    case 'set':
      return new Set(json.value.map(decode))
    case 'error': {
      const Type = ERROR_TYPES[json.name] ?? Error
      return Object.assign(new Type(json.message), { stack: json.stack })
    }
    case 'buffer':
      return fromBase64(json.value).buffer
    case 'view': {
      // The view's class is looked up by name among the globals, with bytes as the fallback. It is
      // built on the whole new buffer, which must therefore hold exactly the bytes sent: eight of
      // them for `Float64Array([1.5])` give one number again.
      const types = globalThis as unknown as Record<string, new (buffer: ArrayBufferLike) => unknown>
      const Type = types[json.type] ?? Uint8Array
      return new Type(fromBase64(json.value).buffer)
    }
    case 'object':
      // Not `decode`, which would see the sender's own "$" and take it for a mark once more. The
      // entries below are decoded as usual.
      return decodeObject(json.value)
  }
}

function toBase64(bytes: Uint8Array): string {
  // Node.js has `Buffer`; where it is missing, the method of the engine's own byte arrays does the
  // work. Offset and length are passed on because the bytes may be a part of a larger buffer.
  if (typeof Buffer === 'function')
    return Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength).toString('base64')
  return (bytes as Uint8Array & { toBase64(): string }).toBase64()
}

function fromBase64(text: string): Uint8Array {
  // a copy with a buffer of its own: Node.js cuts small ones from a shared one
  if (typeof Buffer === 'function') return new Uint8Array(Buffer.from(text, 'base64'))
  return (Uint8Array as typeof Uint8Array & { fromBase64(text: string): Uint8Array }).fromBase64(text)
}
