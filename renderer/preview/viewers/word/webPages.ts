/** Web pages inside of text documents. Only their words are taken: nothing of them is loaded or run. */
import { decodeText } from '../decodeText'
import type { Steps } from '../office/Turn'

const EQUALS = 0x3d
/** Bytes after which one may look at the time. */
const STEP = 100_000

/** In letters by mail, signs that could get lost stand as "=" and their code, and "=" ends a line that goes on. */
function* unquote(quoted: Uint8Array): Steps<Uint8Array> {
  const bytes = new Uint8Array(quoted.length)
  let size = 0
  for (let at = 0; at < quoted.length; at++) {
    if (at % STEP === 0) yield
    const code = quoted[at] === EQUALS ? String.fromCharCode(quoted[at + 1] ?? 0, quoted[at + 2] ?? 0) : ''
    const isSign = /^[\da-f]{2}$/i.test(code)
    const [lineEnd] = /^\r?\n/.exec(code) ?? []
    if (!lineEnd) bytes[size++] = isSign ? Number.parseInt(code, 16) : quoted[at]!
    at += isSign ? 2 : (lineEnd?.length ?? 0)
  }
  return bytes.subarray(0, size)
}

/**
 * The text of a page. Web archives are letters by mail: a page and its pictures, each behind headers and an empty line, and
 * between them a line that the letter has chosen.
 */
function* readPage(file: Uint8Array): Steps<string> {
  // has a letter for each byte
  const letter = new TextDecoder('latin1').decode(file)
  const at = /^\s*</.test(letter) ? -1 : letter.search(/^content-type:\s*text\/html/im)
  if (at < 0) return decode(file)
  // the empty line may go with the text
  const start = at + letter.slice(at).split(/\r?\n\r?\n/, 1)[0]!.length
  const head = letter.slice(Math.max(0, letter.lastIndexOf('\n--', at)), start)
  const [, between = ''] = [...letter.slice(0, at).matchAll(/boundary="?([^\s";]+)/gi)].at(-1) ?? []
  const next = between ? letter.indexOf(`\n--${between}`, start) : -1
  const end = next < 0 ? file.length : next
  if (/^content-transfer-encoding:\s*base64/im.test(head))
    return decode(Uint8Array.fromBase64(letter.slice(start, end).replaceAll(/[^\w+/]/g, '')), head)
  const text = file.subarray(start, end)
  return decode(/^content-transfer-encoding:\s*quoted/im.test(head) ? yield* unquote(text) : text, head)
}

/** Pages tell their encoding, before them or at their beginning. With UTF-16 nobody could read that. */
function decode(page: Uint8Array, head = ''): string {
  const beginning = head + new TextDecoder('latin1').decode(page.subarray(0, 2000))
  const [, encoding] = /charset=["']?(?!utf-?16|unicode)([\w-]+)/i.exec(beginning) ?? []
  try {
    if (encoding) return new TextDecoder(encoding, { fatal: true }).decode(page)
  } catch {
    // it is another one
  }
  return decodeText(page)
}

/** Comments, what isn't for readers, elements, and texts. Grows with the length of the page alone, as no parser of browsers does. */
const TOKEN =
  /<!--[^]*?(?:-->|$)|<(script|style|title|template|iframe|noframes|noembed)(?=[\s/>])[^]*?(?=<\/\1|$)|<(\/?)([a-z][^\s/<>"']*)(?=[\s/>]|$)(?:[^"'<>]|"[^"]*"|'[^']*')*(?:>|$)|<[!?/][^<>]*>?|([^<]+|<(?![a-z]))/gi
const BREAKS =
  /^(?:address|article|aside|blockquote|br|center|d[dlt]|div|fieldset|fig(?:caption|ure)|footer|form|h[1-6r]|header|li|main|nav|[ou]l|p|pre|section|table|t[dhr])$/i
/** Tokens after which one may look at the time. */
const TOKENS = 1000

/** The words of a page: a line for each paragraph, and for each row of a table. */
export function* readLines(file: Uint8Array): Steps<string[]> {
  const lines = ['']
  /** Where the cells of the innermost row begin. */
  let cells: number[] = []
  const endRow = (): void => {
    if (cells.length > 1) {
      const texts = cells.map((from, index) => lines.slice(from, cells[index + 1]).map((line) => line.trim()))
      lines.splice(cells[0]!, Infinity, texts.map((cell) => cell.filter(Boolean).join(' ')).join('\t'), '')
    }
    cells = []
  }
  let isAsWritten = false
  let count = 0
  for (const [, , end, name = '', text] of (yield* readPage(file)).matchAll(TOKEN)) {
    if (++count % TOKENS === 0) yield
    if (text) {
      const [first = '', ...more] = isAsWritten ? text.split(/\r?\n/) : [text.replaceAll(/[ \t\r\n\f]+/g, ' ')]
      lines.push(lines.pop()! + first)
      for (const line of more) lines.push(line)
    }
    if (!BREAKS.test(name)) continue
    // a table around others only gives them their places
    if (!end && /^table$/i.test(name)) cells = []
    if (/^(?:tr|table)$/i.test(name)) endRow()
    if (/^pre$/i.test(name)) isAsWritten = !end
    lines.push('')
    if (/^t[dh]$/i.test(name) && !end) cells.push(lines.length - 1)
  }
  endRow()
  const words: string[] = []
  for (const line of lines) {
    yield
    const text = decodeSigns(line)
    // an empty cell at the beginning keeps its place
    if (text.trim()) words.push(text.includes('\t') ? text : text.trim())
  }
  return words
}

/** The browser knows the names of all. */
function decodeSigns(text: string): string {
  if (!text.includes('&')) return text
  const reader = document.createElement('textarea')
  reader.innerHTML = text.replaceAll('<', '&lt;')
  return reader.value
}
