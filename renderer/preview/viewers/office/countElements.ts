import type { Steps } from './Turn'
import { readInSteps, type XmlNode } from './xml'

/** A browser needs a few seconds for so many, and nobody can stop it. */
export const MOST_ELEMENTS = 200_000

const REFERENCE = /url\(\s*["']?#([^"')]+)|^#(.+)/g

/** How many elements a drawing has once all are drawn: a few lines can repeat one another a billion times. */
export function* countElements(svg: string): Steps<number> {
  const root = yield* readInSteps(svg)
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
      for (const [, inside, whole] of value.matchAll(REFERENCE)) {
        const target = byId.get(inside ?? whole ?? '')
        if (target) count += yield* countIn(target)
      }
    known.set(node, count)
    return count
  }
  return yield* countIn(root)
}
