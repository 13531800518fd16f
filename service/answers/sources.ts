/*
 * Looks up the fixed source that a mark in an answer cites. findSource reads the mark's number
 * from the call, takes the entry at that place in SOURCES and adds an address if the entry names a
 * sample file.
 */
import type { SourceDetails } from '../../shared/service/answers'
import { sampleAddress } from '../files/samples'
import type { Call } from '../http/Call'
import { Refusal } from '../http/refusal'

type Chunk = NonNullable<SourceDetails['chunk']>

/**
 * Every second piece is highlighted, so the order of the arguments matters: plain, highlighted,
 * plain.
 */
const passage = (...pieces: string[]): Chunk['data'] =>
  pieces.map((content, index) => ({ content, highlight: index % 2 === 1 }))

/** What the marks of the sample "引用原文" cite, in their order. */
const SOURCES: { type: string; file?: string; chunk: Chunk }[] = [
  {
    type: 'text',
    chunk: {
      begin: 0,
      end: 0,
      data: passage(
        '桥建成以后，河两岸的集市合在了一起。',
        '每逢初一和十五，灯笼从桥头一直挂到码头，',
        '船家收了桨，坐在船头听戏。',
      ),
    },
  },
  {
    type: 'audio',
    file: '采访录音.wav',
    chunk: {
      begin: 65_000,
      end: 130_000,
      data: passage('那时候没有路灯，', '大家就提着自己家的灯笼来，', '走的时候再提回去。'),
    },
  },
  {
    type: 'video_subtitles',
    file: '小球.webm',
    chunk: { begin: 1_000, end: 3_000, data: passage('镜头从水面升起，', '可以看见两排灯笼。') },
  },
  {
    type: 'image',
    file: '夜市.jpeg',
    chunk: { begin: 0, end: 0, data: passage('照片里的招牌写着：', '营业到灯灭为止', '。') },
  },
]

export function findSource(call: Call): SourceDetails {
  // Marks count from 1: the number 2 picks SOURCES[1]. Without a number the mark is NaN, which
  // finds nothing and is refused like 0 or 5.
  const mark = Number(/\d+/.exec(call.text('kickIdx'))?.[0])
  const found = SOURCES[mark - 1]
  if (!found) throw new Refusal('没有找到这条来源')
  const { type, file, chunk } = found
  return { type, chunk, ...(file && { url: sampleAddress(call.origin, file) }) }
}
