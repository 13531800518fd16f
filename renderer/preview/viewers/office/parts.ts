/** Office files are archives of XML parts that name one another by relations. */
import { isWebAddress } from '../../../shell/openLink'
import { decodeInSteps } from '../decodeText'
import type { Steps } from './Turn'
import { readInSteps, readXml, type XmlNode } from './xml'

/** Answers a part's bytes by its path. */
export type ReadPart = (path: string) => Uint8Array | undefined

export const readXmlPart = (read: ReadPart, path: string): XmlNode | undefined => {
  const bytes = read(path)
  return bytes && readXml(new TextDecoder().decode(bytes))
}

/** The same for parts that may be long. */
export function* readLongPart(read: ReadPart, path: string): Steps<XmlNode | undefined> {
  const bytes = read(path)
  return bytes && (yield* readInSteps(yield* decodeInSteps(bytes)))
}

function relations(read: ReadPart, path: string, isOutside: boolean): [id: string, target: string, type: string][] {
  const at = path.lastIndexOf('/') + 1
  const list = readXmlPart(read, `${path.slice(0, at)}_rels/${path.slice(at)}.rels`)?.children ?? []
  return list
    .filter(({ attributes }) => (attributes.TargetMode === 'External') === isOutside)
    .map(({ attributes: { Id = '', Target = '', Type = '' } }) => [Id, Target, Type])
}

/** The paths of the parts to which a part refers, by their ids. */
export const relationsOf = (read: ReadPart, path: string): Map<string, string> =>
  new Map(relations(read, path, false).map(([id, target]) => [id, pathOf(target, path)]))

/**
 * The path of the part that a part uses as its "styles", "theme" and so on, whatever the name of its file.
 * @param from empty: the file itself, whose text is the "officeDocument"
 */
export function relatedPath(read: ReadPart, from: string, use: string): string | undefined {
  const all = relations(read, from, false)
  const [, target] =
    all.find(([, , type]) => type.endsWith(`/${use}`)) ??
    all.find(([, target]) => target.replace(/(?<!\d)\d*\.xml$/, '').endsWith(use)) ??
    []
  return target === undefined ? undefined : pathOf(target, from)
}

/** Empty for what is no path. */
function pathOf(target: string, from: string): string {
  const path = URL.parse(target, `file:///${from}`)?.pathname.slice(1) ?? ''
  try {
    return decodeURIComponent(path)
  } catch {
    return path // a lone "%" is part of the name
  }
}

/** Web pages to which a part leads. Other addresses lead nowhere. */
export const webLinksOf = (read: ReadPart, path: string): Map<string, string> =>
  new Map(relations(read, path, true).flatMap(([id, target]) => (isWebAddress(target) ? [[id, target]] : [])))

export const SVG = 'image/svg+xml'
const PICTURES: Record<string, string> = {
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  gif: 'image/gif',
  bmp: 'image/bmp',
  svg: SVG,
  webp: 'image/webp',
}

/** Undefined for kinds that no browser draws. */
export const pictureTypeOf = (path: string): string | undefined =>
  PICTURES[path.slice(path.lastIndexOf('.') + 1).toLowerCase()]

export function readPicture(read: ReadPart, path: string): Blob | undefined {
  const type = pictureTypeOf(path)
  const bytes = type && read(path)
  return bytes ? new Blob([new Uint8Array(bytes)], { type }) : undefined
}
