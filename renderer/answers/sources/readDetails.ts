/** What a source is, whichever of the two forms the service gave it in. */
import { asFields, asList, type Fields, firstText, listOfFields, parseFields } from '../../conversation'
import { isWebAddress } from '../../shell/openLink'
import type { ReferenceSourceInfo } from './findCited'
import { clock, type TimeRange } from './useRange'

export interface SourceView {
  /** Of a recording, a film or a picture. */
  address: string
  range?: TimeRange
  /** Pieces of the cited passage. */
  passage: { content: string; highlight: boolean }[]
  /** A passage of a document, in Markdown. */
  text: string
  /** What was heard in a recording. */
  heard: string
  /** Parts of a picture: left, top, right and bottom in its pixels. */
  regions: number[][]
}

export function readDetails({ type, info }: ReferenceSourceInfo): SourceView {
  const source = info ?? {}
  const list = asFields(source.ragList) ?? listOfFields(source.ragList)[0] ?? {}
  const chunk = asFields(source.chunk)
  const media = { audio: source.ragAudioUrl, video_subtitles: source.ragVideoUrl, image: source.ragImageUrl, text: '' }
  const address = firstText(source.url, media[type], source.deskFileUrl)
  const isTimed = type === 'audio' || type === 'video_subtitles'
  return {
    address: isWebAddress(address) ? address : '',
    range: isTimed ? (spanOf(parseFields(detailsOf(list))) ?? spanOf(chunk)) : undefined,
    passage: listOfFields(chunk?.data).map(({ content, highlight }) => ({
      content: firstText(content),
      highlight: Boolean(highlight),
    })),
    text: firstText(source.content),
    heard: type === 'audio' ? firstText(list.content) : '',
    regions: listOfFields(list.coordinates)
      .map(({ coordinate }) => asList(coordinate).map(Number))
      .filter((corners) => corners.length === 4 && corners.every(Number.isFinite)),
  }
}

const detailsOf = ({ references }: Fields): unknown => asFields(asFields(references)?.passParams)?.detailInfo

/** Nothing for a source without a span: it is played whole. */
function spanOf(fields: Fields | undefined): TimeRange | undefined {
  const [bg, ed] = [Number(fields?.bg ?? fields?.begin), Number(fields?.ed ?? fields?.end)]
  return bg >= 0 && ed > bg ? { bg, ed } : undefined
}

export const timeLabel = (type: string, { bg, ed }: TimeRange): string =>
  `来自${type === 'audio' ? '音频' : '视频'} ${clock(bg / 1000)}~${clock(ed / 1000)}`

/** The picture that a tag in a document's passage stands for. */
export function pictureOf(source: Fields, key: string): string {
  const references = asFields(source.references)
  const address = firstText(asFields(references?.[key])?.content)
  return isWebAddress(address) ? address : ''
}
