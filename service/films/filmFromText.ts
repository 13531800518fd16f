/*
 * Streams the answer to a request for a film. The captcha is checked before anything else is sent;
 * after that comes a greeting, a wait that stands for the work, and either an error or the block
 * that describes the film.
 */
import { setTimeout as wait } from 'node:timers/promises'
import { FILM_FROM_TEXT } from '../../shared/service/films'
import { speedOf } from '../answers/speed'
import type { Call } from '../http/Call'
import { EventStream } from '../http/EventStream'
import type { Route } from '../http/routes'

/** How long making a film takes. */
const MAKING_MS = 2_500

const encode = (text: string) => Buffer.from(text).toString('base64')

const blockOf = (content: string) => {
  // The cover is later read from this same shape, so args, parameters, Vision and content must
  // keep their names.
  const parameters = { Vision: { name: '一诺', clothes: '民国服饰' }, Speech: { vcn: 'clear' }, bgm: {}, content }
  return `\`\`\`multi_video\n${JSON.stringify({ args: { parameters } })}\n\`\`\``
}

/** A text with "要求验证" wants a captcha, one with "做不成" becomes no film. */
export const filmFromText: Route = {
  method: 'POST',
  path: FILM_FROM_TEXT,
  async answer(call: Call) {
    call.requireAccount()
    const text = call.text('text')
    const stream = new EventStream(call)
    const isProven = Boolean(call.request.headers.validate)
    if (text.includes('要求验证') && !isProven) {
      // Control frames and their JSON travel as plain text, while the words of the answer are
      // encoded in base64.
      for (const frame of ['[geeError]', JSON.stringify({ key: 20007, descr: '请完成验证' }), '<end>'])
        stream.sendText(frame)
      return stream.end()
    }
    stream.sendText(encode('好的，正在为您生成视频'))
    await wait(MAKING_MS / speedOf(text))
    const frames = text.includes('做不成')
      ? ['[error]', JSON.stringify({ key: 500, descr: '这段文字没能做成视频' }), '<end>']
      : [encode(blockOf(text)), '<end>', `${crypto.randomUUID()}<sid>`]
    for (const frame of frames) stream.sendText(frame)
    stream.end()
  },
}
