import type { Steps } from './Turn'
import { findAll, readInSteps, type XmlNode } from './xml'

/** A browser needs a few seconds for so many, and nobody can stop it. */
export const MOST_ELEMENTS = 200_000

const REFERENCE = /url\(\s*["']?#([^"')]+)|^#(.+)/gi

/** Styles may write each sign as a number or behind a backslash. */
const withoutEscapes = (style: string): string =>
  style.replaceAll(/\\(?:([\da-f]{1,6})\s?|([^]))/gi, (_all, code?: string, sign = '') =>
    code ? String.fromCodePoint(Math.min(parseInt(code, 16), 0x10ffff)) : String(sign),
  )

/** Texts that a drawing names once and repeats by that name, but for the addresses of its vocabularies. */
function repeatsTexts(svg: string): boolean {
  const named = new Set(Array.from(svg.matchAll(/<!ENTITY\s+([^\s%"']+)/g), ([, name]) => name))
  if (named.size === 0) return false
  for (const [, isVocabulary, name] of svg.matchAll(/(\bxmlns(?::[\w.-]+)?=["'])?&([^\s;&#<"']{1,100});/g))
    if (!isVocabulary && named.has(name!)) return true
  return false
}

/** What a style sheet refers to, by the last class, id or element of its selectors: more than it gives, never less. */
function readStyles(root: XmlNode): Map<string, string[]> {
  const given = new Map<string, string[]>()
  for (const { text } of findAll(root, 'style'))
    for (const rule of text.split('}')) {
      const parts = rule.split('{')
      const selectors = parts.at(-2) ?? '' // none behind a bracket within quotes
      const ids = Array.from(withoutEscapes(parts.at(-1)!).matchAll(REFERENCE), ([, inside]) => inside ?? '').filter(
        Boolean,
      )
      if (ids.length === 0) continue
      for (const selector of selectors.split(',')) {
        const last = selector
          .trim()
          .split(/[\s>+~]/)
          .at(-1)!
        const isPlain = !selector.includes('\\')
        const key = isPlain && /^(?:[.#]?[\w-]+$|[\w-]*(\.[\w-]+)(?=[.#:[]|$))/.exec(last)
        const name = key ? (key[1] ?? key[0]) : '*'
        const known = given.get(name) ?? []
        for (const id of ids) known.push(id)
        given.set(name, known)
      }
    }
  return given
}

const stylesOf = (given: Map<string, string[]>, { name, attributes }: XmlNode): string[] => {
  if (given.size === 0) return []
  const classes = attributes.class?.split(/\s+/).map((one) => `.${one}`) ?? []
  return ['*', name, `#${attributes.id}`, ...classes].flatMap((key) => given.get(key) ?? [])
}

/**
 * How many elements a drawing has once all are drawn: a few lines can repeat one another a billion times. Infinite, when it
 * repeats texts, which only a browser can tell.
 */
export function* countElements(svg: string): Steps<number> {
  if (repeatsTexts(svg)) return Infinity
  const root = yield* readInSteps(svg)
  const given = readStyles(root)
  const byId = new Map<string, XmlNode>()
  const waiting = [root]
  for (let node = waiting.pop(); node; node = waiting.pop()) {
    yield
    if (node.attributes.id) byId.set(node.attributes.id, node)
    for (const child of node.children) waiting.push(child)
  }
  const known = new Map<XmlNode, number>()
  function* countIn(node: XmlNode): Steps<number> {
    const found = known.get(node)
    if (found !== undefined) return found
    yield
    // what leads back to itself isn't drawn
    known.set(node, 0)
    let count = 1
    for (const child of node.children) count += yield* countIn(child)
    for (const value of Object.values(node.attributes))
      for (const [, inside, whole] of (value.startsWith('#') ? value : withoutEscapes(value)).matchAll(REFERENCE)) {
        const target = byId.get(inside ?? whole ?? '')
        if (target) count += yield* countIn(target)
      }
    for (const id of stylesOf(given, node)) {
      const target = byId.get(id)
      if (target) count += yield* countIn(target)
    }
    known.set(node, count)
    return count
  }
  return yield* countIn(root)
}
