/*
 * Serves the sample files for download, with one page that lists them in three groups. Each group
 * is a record of samples under its own folder, and the links on the page must lead to the folders
 * that the routes below declare.
 */
import type { Call } from '../http/Call'
import type { Route } from '../http/routes'
import { send } from '../http/send'
import { sendBytes } from '../http/sendFile'
import { escapeHtml, page } from '../sites/layout'
import { type Sample, SAMPLES } from './samples'
import { strangeFiles } from './strangeFiles'
import { typeOf } from './types'

function listOfFiles(folder: string, samples: Record<string, Sample>): string {
  const items = Object.entries(samples).map(([name, { about }]) => {
    // The name stands in an address and in the text, and each needs its own escaping: one of the
    // hostile names contains tags.
    const encoded = encodeURIComponent(name)
    const link = `<a href="${folder}${encoded}?download=${encoded}">${escapeHtml(name)}</a>`
    return `<li>${link} <span class="soft">${escapeHtml(about)}</span></li>`
  })
  return `<ul>${items.join('')}</ul>`
}

function listAll(call: Call) {
  const content = [
    '<p>保存后，把它们上传或拖进对话。</p>',
    listOfFiles('/files/', SAMPLES),
    '<h2>不怀好意的</h2>',
    listOfFiles('/files/hostile/', strangeFiles.hostile),
    '<h2>损坏的</h2>',
    listOfFiles('/files/broken/', strangeFiles.broken),
  ]
  send(call, 'text/html', page('可以试用的文件', content.join('')))
}

const filesIn = (folder: string, samples: Record<string, Sample>): Route => ({
  method: 'GET',
  path: `${folder}:name`,
  answer: async (call) => {
    const name = call.text('name')
    // A plain lookup would also find inherited properties, for example under the name
    // `constructor`.
    const sample = Object.hasOwn(samples, name) ? samples[name] : undefined
    if (!sample) return void call.response.writeHead(404).end()
    const bytes = await sample.make()
    sendBytes(call, typeOf(name, bytes), bytes)
  },
})

export const samplePages: Route[] = [
  { method: 'GET', path: 'files/', answer: listAll },
  filesIn('files/', SAMPLES),
  filesIn('files/hostile/', strangeFiles.hostile),
  filesIn('files/broken/', strangeFiles.broken),
]
