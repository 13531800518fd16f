/*
 * Times in two ways how long a film takes to its first frame. One way makes the service calls and
 * joins the room itself, with a plain element to play in; the other clicks the button on the page.
 * Both end at the same check for a video with a width, so their times can be compared.
 */
import { TELVO } from '../../rtc'
import type { VmsStartResult } from '../../shared/service/films'

const CONTENT = '大家好，今天我们去看一看老桥边的灯会。'

async function call(path: string, body: object = {}): Promise<string> {
  const address = `${window.desktopConfiguration!.serviceOrigin}/zidezeze-chat/u/vms/${path}`
  const headers = { 'Content-Type': 'application/json' }
  const response = await fetch(address, { method: 'POST', headers, body: JSON.stringify(body) })
  return ((await response.json()) as { data: string }).data
}

/** How long the calls of a film and its room take until its first frame, with nothing around them. */
export async function playBarely(): Promise<number> {
  const start = performance.now()
  const place = document.body.appendChild(document.createElement('div'))
  const scene = await call('getScene', { content: '' })
  const wish = { ava: '1001', vcn: 'soft', bgm: '', bgi: CONTENT, thumbnail: '', scene }
  const { header } = JSON.parse(await call('start', wish)) as VmsStartResult
  // The host of the stream's address is where the client connects, and the last part of the path
  // is the room: a path of /live/42 joins room 42.
  const { host, pathname } = new URL(header.stream_url!.replace('telvo:', 'http:'))
  const { applicationId: sdkAppId, userId, ssl } = window.desktopConfiguration!.films
  const userSig = await call('auth')
  const client = TELVO.createClient({ wsUrl: host, mode: 'live', sdkAppId, userId, userSig, ssl })
  // Both handlers stand before join, or a stream announced on entering could be missed.
  client.on('stream-added', ({ stream }) => void client.subscribe(stream, { audio: true, video: true }))
  client.on('stream-subscribed', ({ stream }) => void stream.play(place))
  await client.join({ roomId: pathname.split('/').at(-1)!, role: 'anchor' })
  await firstFrame(place)
  // Taken before leave, so that leaving does not count.
  const time = performance.now() - start
  await client.leave()
  place.remove()
  return time
}

/** The same by a click on an answer's film. */
export async function playByClick(): Promise<number> {
  const start = performance.now()
  document.querySelector<HTMLElement>('[aria-label="播放视频"]')!.click()
  await firstFrame(document)
  return performance.now() - start
}

async function firstFrame(place: ParentNode): Promise<void> {
  // videoWidth is 0 until the video knows its size, so an element alone does not end the wait.
  while (!place.querySelector('video')?.videoWidth) await new Promise((resolve) => setTimeout(resolve, 5))
}
