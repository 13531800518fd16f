/** Office files are archives of XML parts that name one another by relations. */
import { readXml, type XmlNode } from './xml'

/** Answers a part's bytes by its path. */
export type ReadPart = (path: string) => Uint8Array | undefined

export const readXmlPart = (read: ReadPart, path: string): XmlNode | undefined => {
  const bytes = read(path)
  return bytes && readXml(new TextDecoder().decode(bytes))
}

/** The paths to which a part's relations lead, by their ids. What lies outside the file is left out. */
export function relationsOf(read: ReadPart, path: string): Map<string, string> {
  const [folder, name] = [path.slice(0, path.lastIndexOf('/') + 1), path.slice(path.lastIndexOf('/') + 1)]
  const list = readXmlPart(read, `${folder}_rels/${name}.rels`)?.children ?? []
  return new Map(
    list
      .filter(({ attributes }) => attributes.TargetMode !== 'External')
      .map(({ attributes: { Id = '', Target = '' } }) => [Id, new URL(Target, `file:///${folder}`).pathname.slice(1)]),
  )
}

const PICTURES: Record<string, string> = {
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  gif: 'image/gif',
  bmp: 'image/bmp',
  svg: 'image/svg+xml',
  webp: 'image/webp',
}

/** Undefined for kinds that no browser draws. */
export function readPicture(read: ReadPart, path: string): Blob | undefined {
  const type = PICTURES[path.slice(path.lastIndexOf('.') + 1).toLowerCase()]
  const bytes = type && read(path)
  return bytes ? new Blob([new Uint8Array(bytes)], { type }) : undefined
}
