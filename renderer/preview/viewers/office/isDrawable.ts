import { readXml, type XmlNode } from './xml'

/** So many elements take a browser a few seconds. */
const MOST = 200_000
const REFERENCE = /url\(\s*["']?#([^"')]+)|^#(.+)/g

/**
 * Whether a drawing has an end: a few lines can repeat one another a billion times. Nobody can stop a browser that draws
 * them.
 */
export function isDrawable(svg: string): boolean {
  const root = readXml(svg)
  const byId = new Map<string, XmlNode>()
  const waiting = [root]
  for (let node = waiting.pop(); node; node = waiting.pop()) {
    if (node.attributes.id) byId.set(node.attributes.id, node)
    for (const child of node.children) waiting.push(child)
  }
  const known = new Map<XmlNode, number>()
  const countIn = (node: XmlNode): number => {
    const found = known.get(node)
    if (found !== undefined) return found
    // what leads back to itself isn't drawn
    known.set(node, 0)
    let count = 1
    for (const child of node.children) count += countIn(child)
    for (const value of Object.values(node.attributes))
      for (const [, inside, whole] of value.matchAll(REFERENCE)) {
        const target = byId.get(inside ?? whole ?? '')
        if (target) count += countIn(target)
      }
    known.set(node, count)
    return count
  }
  return countIn(root) <= MOST
}
