/** What `media.mjs` measures: the way into a room by the library and without it, and a person cut out. */
import { movingPicture } from '../../rtc/demo/samples'
import { TELVO, type RemoteStream } from '../../rtc'
import { enterBare } from '../../service/media/bareClient'

/** A bare connection's way: the same questions to the server, one picture. */
async function enterBarely(server: string, roomId: string) {
  // The clock starts before the two questions to the server, so their round trips count as part of
  // the way in.
  const began = performance.now()
  await fetch(`${server}/api/v1/app/config/get`)
  await fetch(`${server}/api/v1/dispatch/get-can-use`)
  const { room, watch, leave } = await enterBare(server, roomId, 'bare')
  const { track, connection } = await watch(room.streams![0]!)
  const video = document.createElement('video')
  video.muted = true
  video.srcObject = new MediaStream([track])
  document.body.append(video)
  // The frame is asked for before play() is awaited. Asked for afterwards, the first frame could
  // already be over and a later one would be timed.
  const frame = firstFrame(video)
  await video.play()
  const time = (await frame) - began
  leave()
  connection.close()
  video.remove()
  return time
}

/**
 * Resolves with the page's clock at the moment of the callback, so callers subtract their own
 * start from it.
 */
const firstFrame = (video: HTMLVideoElement) =>
  new Promise<number>((resolve) => video.requestVideoFrameCallback(() => resolve(performance.now())))

async function enter(server: string, roomId: string) {
  const client = TELVO.createClient({ wsUrl: server, userId: 'library', sdkAppId: 'bench', userSig: 'bench' })
  // Both listeners are set before joining, so that a stream announced during the join is not
  // missed. An added stream is subscribed to for its picture only, and that leads to the second
  // event. In a room without a stream the promise stays open.
  client.on('stream-added', ({ stream }) => void client.subscribe(stream, { audio: false, video: true }))
  const subscribed = new Promise<RemoteStream>((resolve) =>
    client.on('stream-subscribed', ({ stream }) => resolve(stream)),
  )
  await client.join({ roomId, role: 'anchor' })
  return { client, stream: await subscribed }
}

// The methods are called by name from outside the page, so what they answer must be plain data,
// such as a time or a boolean, not a stream or a client.
Object.assign(globalThis, {
  bench: {
    async send(server: string, roomId: string, packed: boolean) {
      const { send } = await enterBare(server, roomId, 'anna', { packed })
      await send(movingPicture({ packed }).stream)
    },

    enterBarely,

    async enterByLibrary(server: string, roomId: string) {
      const began = performance.now()
      const { client, stream } = await enter(server, roomId)
      // play() is not awaited yet: the video element is needed at once to catch its first frame.
      // Waiting for the end of play() would add time that the viewer does not see.
      const playing = stream.play(document.body)
      const time = (await firstFrame(stream.getVideoElement()!)) - began
      await playing
      await client.leave()
      return time
    },

    /** Plays a person before a page as large as the live dialog. */
    async cutOut(server: string, roomId: string) {
      // The client does not leave the room here, so the person goes on playing while the caller
      // measures the main thread.
      const { stream } = await enter(server, roomId)
      const place = document.createElement('div')
      place.style.cssText = 'width: 1066px; height: 600px'
      document.body.append(place)
      await stream.play(place)
      return stream.hasAlphaChannels()
    },
  },
})
