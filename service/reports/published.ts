import { randomBytes } from 'node:crypto'
import MarkdownIt from 'markdown-it'
import { typeOf } from '../files/types'
import { writeDocument } from '../files/writeDocument'
import type { Call } from '../http/Call'
import { sendBytes } from '../http/sendFile'
import { keptMap } from '../keeping/kept'
import { page } from '../sites/layout'

const published = keptMap<string, string>('published texts')
const markdown = new MarkdownIt()

/** Keeps a text where it can be had in several forms; answers its address without an extension. */
export function publish(origin: string, text: string): string {
  const key = randomBytes(9).toString('base64url')
  published.set(key, text)
  return `${origin}/reports/${key}`
}

/** The text behind one of its own addresses. */
export const publishedAt = (address: string): string | undefined =>
  published.get(/\/reports\/([\w-]+)\.\w+$/.exec(address)?.[1] ?? '')

const MARKS = /\[\^\d+\]/g

/** A PDF isn't made here: its address leads nowhere, as an expired one would. */
export async function sendReport(call: Call) {
  const [, key = '', extension = ''] = /^([\w-]+)\.(md|docx|html)$/.exec(call.text('name')) ?? []
  const text = published.get(key)
  if (!text) return void call.response.writeHead(404).end()
  sendBytes(call, typeOf(`report.${extension}`, new Uint8Array()), await write(text, extension))
}

function write(text: string, extension: string): Promise<Uint8Array> | Uint8Array {
  if (extension === 'docx') return writeDocument(text.replace(MARKS, ''))
  if (extension === 'md') return Buffer.from(text)
  const [, title = '报告', rest = text] = /^# (.*)\n([^]*)$/.exec(text) ?? []
  return Buffer.from(page(title, markdown.render(rest.replace(MARKS, ''))))
}
