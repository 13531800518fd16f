/*
 * Answers questions about a captured region of the screen: its text, its translation or an
 * explanation. The replies are made up from the measured width and height, not from what the
 * picture shows. The explanation is streamed as an AnswerRun of its own, outside any conversation,
 * and put into older frames on its way out.
 */
import { captures } from '../../shared/service/captures'
import { addressOf } from '../files/storage'
import { keepObject } from '../files/objects'
import type { Call } from '../http/Call'
import { EventStream } from '../http/EventStream'
import { Refusal } from '../http/refusal'
import { answers, type Route } from '../http/routes'
import { AnswerRun } from './AnswerRun'
import { follow } from './begin'
import { OlderFrames } from './OlderFrames'
import { pictureSize } from './pictureSize'
import { cutIntoPieces } from './pieces'
import { streams } from './streams'

/** Lower regions hold no line of text. */
const LOWEST = 20
const NOTHING_SEEN = 20009

/**
 * Takes the last file if several were sent. One of 20 bytes or fewer isn't measured and is refused
 * like a file whose size can't be told.
 */
async function pictureOf(call: Call) {
  call.requireAccount()
  const file = call.fields.file?.at(-1)
  const bytes = file instanceof File ? Buffer.from(await file.arrayBuffer()) : undefined
  const size = bytes && bytes.length > LOWEST ? pictureSize(bytes) : undefined
  if (!bytes || !size) throw new Refusal('图片无法识别')
  return { bytes, ...size }
}

export const captureRoutes: Route[] = [
  answers(captures.recognise, async (call) => {
    const { width, height } = await pictureOf(call)
    // A height of 19 gives an empty text, 20 already gives both lines.
    return height < LOWEST ? '' : `这里是一张 ${width} × ${height} 的图片。\n它的第二行文字。`
  }),
  answers(captures.translate, async (call) => {
    const { bytes, width, height } = await pictureOf(call)
    const name = `translated-${Date.now()}.png`
    // The uploaded bytes are stored as they came, and before the address goes out, so that the
    // page can load it at once.
    await keepObject(name, [bytes])
    return { image: addressOf(call.origin, name), text: `译文：一张 ${width} × ${height} 的图片。` }
  }),
  { ...captures.explain, answer: streams(explain) },
]

async function explain(call: Call) {
  // Comes before the stream is opened, so a missing account or a bad picture is refused without
  // one.
  const { width, height } = await pictureOf(call)
  const stream = new EventStream(call)
  if (height < LOWEST) {
    // The same three frames that OlderFrames makes of an error, but with a key of its own.
    const refusal = JSON.stringify({ key: NOTHING_SEEN, descr: '没有看清图片里的内容，请选大一些的区域' })
    for (const frame of ['[error]', refusal, '<end>']) stream.sendText(frame)
    return stream.end()
  }
  const text = `这是屏幕上的一块区域，宽 ${width}、高 ${height} 像素。上方通常是标题，下方是说明。如果想了解其中的一句话，可以只选那一句再问一次。`
  const ids = { reqId: 'explanation', requestId: 'explanation', conversationId: '' }
  const run = new AnswerRun(ids, cutIntoPieces([{ kind: 'text', text }], ''), '', () => {})
  // One instance for the whole run, since it keeps state between events. The run's `session`
  // event, sent before anybody follows, is replayed here and yields no frame.
  const frames = new OlderFrames(ids.reqId, false)
  follow(run, stream, ({ event, data }) => {
    for (const frame of frames.of(event, data)) stream.sendText(frame)
  })
}
