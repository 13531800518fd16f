import { finish, type Steps, type Turn } from './Turn'

/** A small reader for the XML in office files: workers have none of their own. */
export interface XmlNode {
  /** Without its prefix. */
  name: string
  /** With their prefixes, as "r:id" and "id" are two. */
  attributes: Readonly<Record<string, string>>
  children: XmlNode[]
  text: string
}

/**
 * Comments, texts as they stand, other declarations, elements and texts. Their time grows with the length of the text alone,
 * whatever stands there: a "<" may stand in quotes only, and what is never closed goes to the end.
 */
const TOKEN =
  /<!--[^]*?(?:-->|$)|<!\[CDATA\[([^]*?)(?:\]\]>|$)|<[?!][^>]*(?:>|$)|<(\/?)([^\s/<>"']+)(?=[\s/>])((?:[^"'<>]|"[^"]*"|'[^']*')*)>|([^<]+)/g
/** Names without a value are passed over as a whole. */
const ATTRIBUTE = /([^\s=]+)(?:\s*=\s*(?:"([^"]*)"|'([^']*)'))?/g
const ENTITIES: Record<string, string> = { lt: '<', gt: '>', amp: '&', quot: '"', apos: "'" }

const decode = (text: string): string =>
  text.replaceAll(/&(?:#x([\da-f]+)|#(\d+)|(\w+));/gi, (whole, hex?: string, decimal?: string, name?: string) => {
    if (name) return ENTITIES[name] ?? whole
    const code = hex ? Number.parseInt(hex, 16) : Number(decimal)
    return code <= 0x10ffff ? String.fromCodePoint(code) : whole
  })

const localName = (name: string): string => name.slice(name.indexOf(':') + 1)

/** Attributes are known here by the usual prefixes of their vocabularies. Files may choose others. */
const PREFIXES: [vocabulary: RegExp, prefix: string][] = [
  [/\/wordprocessingml\/(2006\/)?main$/, 'w'],
  [/\/officeDocument\/(2006\/)?relationships$/, 'r'],
  [/\/officeDocument\/(2006\/)?math$/, 'm'],
]

/** Steps after which one may look at the time. */
const STEPS = 2000

export function* readInSteps(xml: string): Steps<XmlNode> {
  let steps = 0
  const root: XmlNode = { name: '', attributes: {}, children: [], text: '' }
  const open = [root]
  const usual = new Map<string, string>()
  for (const [, plain, end, name, rest = '', text] of xml.matchAll(TOKEN)) {
    if (++steps % STEPS === 0) yield
    const parent = open.at(-1)!
    if (text !== undefined) {
      parent.text += decode(text)
    } else if (plain !== undefined) {
      parent.text += plain
    } else if (end) {
      if (open.length > 1) open.pop()
    } else if (name) {
      const attributes: Record<string, string> = {}
      for (const [, key = '', double, single = double] of rest.matchAll(ATTRIBUTE)) {
        if (single === undefined) continue
        const value = decode(single)
        attributes[key] = value
        if (!key.startsWith('xmlns:')) continue
        const [, prefix] = PREFIXES.find(([vocabulary]) => vocabulary.test(value)) ?? []
        if (prefix && key !== `xmlns:${prefix}`) usual.set(key.slice(6), prefix)
      }
      if (usual.size > 0)
        for (const [key, value] of Object.entries(attributes)) {
          const prefix = usual.get(key.split(':', 1)[0]!)
          if (prefix) attributes[`${prefix}:${localName(key)}`] = value
        }
      const node: XmlNode = { name: localName(name), attributes, children: [], text: '' }
      parent.children.push(node)
      if (!rest.endsWith('/')) open.push(node)
    }
  }
  return root.children[0] ?? root
}

/** Answers the outermost element. */
export const readXml = (xml: string): XmlNode => finish(readInSteps(xml))

/** The same for long texts on a page, which goes on meanwhile. */
export const readLongXml = (xml: string, turn: Turn): Promise<XmlNode> => turn.finish(readInSteps(xml))

export const childrenOf = (node: XmlNode | undefined, ...names: string[]): XmlNode[] =>
  node?.children.filter(({ name }) => names.includes(name)) ?? []

/** Follows the names down from child to child. */
export const descend = (node: XmlNode | undefined, ...path: string[]): XmlNode | undefined =>
  path.reduce<XmlNode | undefined>((one, name) => one?.children.find((child) => child.name === name), node)

/** All elements of these names, however deep, in their order. */
export function findAll(node: XmlNode | undefined, ...names: string[]): XmlNode[] {
  const found: XmlNode[] = []
  const waiting = node ? [node] : []
  for (let one = waiting.pop(); one; one = waiting.pop()) {
    if (names.includes(one.name)) found.push(one)
    // more children than a call can have arguments
    for (let index = one.children.length - 1; index >= 0; index--) waiting.push(one.children[index]!)
  }
  return found
}

/** The "val" that most small elements have. */
export const valueOf = (node: XmlNode | undefined, ...path: string[]): string | undefined =>
  descend(node, ...path)?.attributes.val

/** A switch without a value is on. */
export const isOn = (node?: XmlNode): boolean =>
  node !== undefined && !/^(0|false|off|none)$/.test(node.attributes.val ?? '1')
