/** What the journeys find in their pages. */
import { TELVO } from '../index'
import * as samples from '../demo/samples'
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
  client.on('stream-added', ({ stream }) => void client.subscribe(stream, { audio: true, video: true }))
  client.on('stream-subscribed', ({ stream }) => void stream.play(document.body))
  await client.join({ roomId, role: 'anchor' })
  Object.assign(globalThis, made)
}

/** Sends a drawn picture and a tone, as the library sends any stream. */
async function sendSample() {
  const sample = tools.pictureWithTone()
  const stream = TELVO.createStream({ userId: client.userId, audio: true, video: true })
  await stream.initialize(sample.stream)
  await client.publish(stream)
  return stream
}

/** How many frames a remote person's picture has shown, and how loud they are. */
async function received() {
  const pictures = [...(await client.getRemoteVideoStats())].map(([userId, { framesDecoded }]) => [
    userId,
    framesDecoded,
  ])
  const sounds = [...(await client.getRemoteAudioStats())].map(([userId, { audioLevel }]) => [userId, audioLevel])
  return { pictures: Object.fromEntries(pictures), sounds: Object.fromEntries(sounds) } as {
    pictures: Partial<Record<string, number>>
    sounds: Partial<Record<string, number>>
  }
}

const pageTools = { ...samples, enterBare, makeClient, watchRoom, sendSample, received, TELVO }

declare global {
  var tools: typeof pageTools
  /** The page's client, for what a test asks of it later. */
  var client: ReturnType<typeof TELVO.createClient>
  /** Names of the events that it has raised. */
  var events: string[]
}

globalThis.tools = pageTools
