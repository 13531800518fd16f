/*
 * Serves files whose bytes are computed rather than stored and which differ in size, pace, naming
 * and ending, together with the update notice. `DOWNLOADS` feeds both the list page and the
 * routes, so an entry added there gets its link and its address. `sendDownload` writes a file
 * piece by piece. The notice comes from `newer`, which `setNewerVersion` sets for the whole
 * process.
 */
import { setTimeout as wait } from 'node:timers/promises'
import type { UpdateInfo } from '../../shared/service/account'
import type { Call } from '../http/Call'
import type { Route } from '../http/routes'
import { send } from '../http/send'
import { escapeHtml, page } from '../sites/layout'

const MB = 1_000_000
const PIECE = 100_000

/** Every byte follows from its place, so that a whole file can be proved. */
export const byteAt = (place: number) => (place * 7 + Math.floor(place / 251)) % 256

interface Download {
  name: string
  about: string
  size: number
  seconds?: number
  hidesSize?: boolean
  /** The connection is lost after so many bytes. */
  breaksAt?: number
}

/** By the last piece of their address. */
const DOWNLOADS: Record<string, Download> = {
  plain: { name: '普通文件.bin', about: '1 MB，说明长度', size: MB },
  unknown: { name: '长度未知.bin', about: '1 MB，不说明长度', size: MB, hidesSize: true },
  slow: { name: '很慢.bin', about: '20 MB，30 秒', size: 20 * MB, seconds: 30 },
  broken: { name: '会中断.bin', about: '下载到一半时断开', size: 4 * MB, breaksAt: 2 * MB, seconds: 2 },
  'same-1': { name: '报告.txt', about: '和下一个同名', size: 1_000 },
  'same-2': { name: '报告.txt', about: '和上一个同名', size: 2_000 },
  percent: { name: '100%.txt', about: '名字里有百分号', size: 1_000 },
  blank: { name: '报告 终稿.pdf', about: '名字里有空格', size: 1_000 },
}

async function sendDownload({ response }: Call, { name, size, seconds = 0, hidesSize, breaksAt = Infinity }: Download) {
  // The encoded form carries names beyond ASCII as well as `%` and spaces: `100%.txt` goes out as
  // `100%25.txt`. Without a length the client can't tell how much is to come.
  response.writeHead(200, {
    'Content-Type': 'application/octet-stream',
    'Content-Disposition': `attachment; filename*=UTF-8''${encodeURIComponent(name)}`,
    ...(!hidesSize && { 'Content-Length': size }),
  })
  // Spreads `seconds` over the pieces: 20 MB in 30 seconds are 200 pieces with 150 ms after each.
  // The time for writing comes on top.
  const pause = (seconds * 1_000 * PIECE) / size
  for (let from = 0; from < size && !response.destroyed; from += PIECE) {
    // Destroyed instead of ended, so the client sees a broken connection: `broken` stops after 20
    // of the 40 pieces it announced.
    if (from >= breaksAt) return void response.destroy()
    // Counted from the start of the file, so the content doesn't depend on where the pieces are
    // cut.
    const piece = Uint8Array.from({ length: Math.min(PIECE, size - from) }, (_, index) => byteAt(from + index))
    const isTaken = response.write(piece)
    if (pause > 0 || !isTaken) await wait(pause)
  }
  response.end()
}

function listDownloads(call: Call) {
  const items = Object.entries(DOWNLOADS).map(
    ([key, { name, about }]) =>
      `<li><a href="/downloads/${key}">${escapeHtml(name)}</a> <span class="soft">${about}</span></li>`,
  )
  const others = [
    '<li><a href="/downloads/moved">经过转向的文件</a></li>',
    '<li><a href="/downloads/plain" target="_blank">在新窗口中下载</a></li>',
    '<li><a id="made" download="页面生成.txt">由页面自己生成的文件</a></li>',
  ]
  // The doubled backslash leaves `\n` for the browser's script to read; a real line break inside
  // the quotes would be a syntax error.
  const script = `<script>document.querySelector('#made').href = URL.createObjectURL(new Blob(['由页面生成\\n']))</script>`
  send(call, 'text/html', page('下载', `<ul>${[...items, ...others].join('')}</ul>${script}`))
}

let newer: UpdateInfo | undefined

/** The notice of a newer version; without a wish there is none. */
export function updateNotice(call: Call): UpdateInfo {
  if (!newer) return { upgradeRequired: false, updateManagedBySystem: false }
  const isMac = /Mac/i.test(call.request.headers['user-agent'] ?? '')
  const upgradeLink = `${call.origin}/updates/ondrel-${newer.latestVersion ?? 'new'}.${isMac ? 'dmg' : 'exe'}`
  // The wish comes last, so its fields override the defaults, the link included.
  return { upgradeRequired: true, updateManagedBySystem: false, upgradeLink, ...newer }
}

export function setNewerVersion(wish?: UpdateInfo) {
  newer = wish
}

export const downloadRoutes: Route[] = [
  { method: 'GET', path: 'downloads/', answer: listDownloads },
  {
    method: 'GET',
    path: 'downloads/moved',
    answer: ({ response }) => void response.writeHead(302, { Location: '/downloads/plain' }).end(),
  },
  ...Object.entries(DOWNLOADS).map(([key, download]): Route => ({
    method: 'GET',
    path: `downloads/${key}`,
    answer: (call) => sendDownload(call, download),
  })),
  {
    method: 'GET',
    path: 'updates/:name',
    answer: (call) => sendDownload(call, { name: call.text('name'), about: '', size: 3 * MB, seconds: 3 }),
  },
]
