/** What the journeys find in their pages. */
import { TELVO } from '../index'
import { pictureWithTone } from '../demo/samples'
import type { RtcClientConfig } from '../types/client'
import { enterBare } from '../../service/media/bareClient'

/** A client whose events are kept by name, oldest first. */
function makeClient(wsUrl: string, userId: string, config?: Partial<RtcClientConfig>) {
  const client = TELVO.createClient({ wsUrl, userId, sdkAppId: 'journey', userSig: 'signature', ...config })
  const events: string[] = []
  for (const name of ['stream-added', 'stream-updated', 'stream-removed', 'stream-subscribed'] as const)
    client.on(name, () => events.push(name))
  for (const name of ['peer-join', 'peer-leave', 'client-banned', 'error'] as const)
    client.on(name, () => events.push(name))
  return { client, events }
}

/** Joins and plays whatever comes, as a page does that only watches. */
async function watchRoom(wsUrl: string, userId: string, roomId: string, config?: Partial<RtcClientConfig>) {
  const made = makeClient(wsUrl, userId, config)
  const { client } = made
  // before the join: events that come with it count too
  client.on(
    'stream-added',
    ({ stream }) => void client.subscribe(stream, { audio: true, video: true }).catch(console.warn),
  )
  client.on('stream-subscribed', ({ stream }) => void stream.play(document.body))
  await client.join({ roomId, role: 'anchor' })
  Object.assign(globalThis, made)
}

const drawSample = ({ packed = false } = {}) => pictureWithTone({ packed, scale: 1 / 4 })

/** Sends a drawn picture and a tone, as the library sends any stream. */
async function sendSample() {
  const sample = drawSample()
  const stream = TELVO.createStream({ userId: client.userId, audio: true, video: true })
  await stream.initialize(sample.stream)
  await client.publish(stream)
  globalThis.own = stream
}

/** Asks again and again, for longer than any machine is busy. */
async function until(what: string, isTrue: () => Promise<boolean>) {
  for (const end = Date.now() + 50_000; !(await isTrue());) {
    if (Date.now() > end) throw new Error(`Nothing came of this: ${what}`)
    await new Promise((resolve) => setTimeout(resolve, 200))
  }
}

async function sees(userId: string) {
  const frames = async () => (await client.getRemoteVideoStats()).get(userId)?.framesDecoded ?? 0
  const before = await frames()
  await until(`new frames of ${userId}`, async () => (await frames()) > before + 5)
}

const hears = (userId: string) =>
  until(`sound of ${userId}`, async () => ((await client.getRemoteAudioStats()).get(userId)?.audioLevel ?? 0) > 0.01)

const pageTools = { drawSample, enterBare, makeClient, watchRoom, sendSample, sees, hears, TELVO }

declare global {
  var tools: typeof pageTools
  /** The page's client, for what a test asks of it later. */
  var client: ReturnType<typeof TELVO.createClient>
  /** What the page sends. */
  var own: ReturnType<typeof TELVO.createStream>
  /** Names of the events that it has raised. */
  var events: string[]
}

globalThis.tools = pageTools
