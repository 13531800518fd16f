import type { Call } from '../http/Call'
import type { Route } from '../http/routes'
import { send } from '../http/send'
import { sendBytes } from '../http/sendFile'
import { escapeHtml, page } from '../sites/layout'
import { sampleAddress, SAMPLES } from './samples'
import { typeOf } from './types'

function listSamples(call: Call) {
  const items = Object.entries(SAMPLES).map(([name, { about }]) => {
    const address = `${sampleAddress(call.origin, name)}?download=${encodeURIComponent(name)}`
    return `<li><a href="${address}">${escapeHtml(name)}</a> <span class="soft">${escapeHtml(about)}</span></li>`
  })
  send(call, 'text/html', page('可以试用的文件', `<p>保存后，把它们上传或拖进对话。</p><ul>${items.join('')}</ul>`))
}

export const samplePages: Route[] = [
  { method: 'GET', path: 'files/', answer: listSamples },
  {
    method: 'GET',
    path: 'files/:name',
    answer: async (call) => {
      const name = call.text('name')
      const sample = Object.hasOwn(SAMPLES, name) ? SAMPLES[name] : undefined
      if (!sample) return void call.response.writeHead(404).end()
      const bytes = await sample.make()
      sendBytes(call, typeOf(name, bytes), bytes)
    },
  },
]
