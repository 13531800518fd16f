/**
 * The fewest steps by which a page can enter a room, send and watch, without the media library: a partner for its tests
 * and the measure of its speed.
 */
import type { PublishRequest, SignalRequests, WireMedia, WireStream } from '../../rtc/types/protocol'

type Ask = <Method extends keyof SignalRequests>(
  method: Method,
  params: SignalRequests[Method]['params'],
) => Promise<SignalRequests[Method]['result']>

async function gathered(connection: RTCPeerConnection) {
  // Without an argument the browser makes the fitting description itself, here an offer.
  await connection.setLocalDescription()
  // If gathering is complete already, no further event would come and the wait would never end.
  if (connection.iceGatheringState !== 'complete')
    await new Promise<void>((resolve) => {
      connection.addEventListener('icegatheringstatechange', () => {
        if (connection.iceGatheringState === 'complete') resolve()
      })
    })
  // Read only now, so that the text holds all candidates: none are sent afterwards.
  return connection.localDescription!.sdp
}

/** `address` is the media server's, with http in front. */
export async function enterBare(address: string, roomId: string, userId: string, extra?: object) {
  const socket = new WebSocket(`${address.replace('http', 'ws')}/pemra?roomNum=${roomId}&userId=${userId}`)
  await new Promise((resolve) => socket.addEventListener('open', resolve))
  const waiting = new Map<string, { resolve: (result: never) => void; reject: (error: Error) => void }>()
  const heard: { method: string; params: unknown }[] = []
  socket.addEventListener('message', ({ data }) => {
    const message = JSON.parse(data as string)
    const asker = waiting.get(message.id)
    // Notifications and pongs carry no id, so nobody waits for them and they are gathered in heard
    // for the caller to look through.
    if (!asker) heard.push(message)
    else if (message.error) asker.reject(new Error(message.error.message))
    else asker.resolve(message.result as never)
  })
  const ask: Ask = (method, params) =>
    new Promise((resolve, reject) => {
      const id = crypto.randomUUID()
      // Entered before the request goes out, so that its answer finds who asked.
      waiting.set(id, { resolve, reject })
      socket.send(JSON.stringify({ jsonrpc: '2.0', id, method, params }))
    })

  // The server refuses every request but this one until the login is through, so send and watch
  // are handed out only after it.
  const { room } = await ask('login', {
    appId: 'bare',
    userId,
    type: 0,
    roomId,
    previousRoomId: '',
    permission: { publish: { audio: true, video: true }, subscribe: true, control: true },
    userAgent: {
      sdk: { type: 'bare', version: '1' },
      device: { osName: '', osVersion: '', netType: '' },
      capabilities: { isp: '', location: '', trikleIce: false, secure: true },
    },
    userData: { userId, userName: '', extra },
    protocol: '1.0',
  })

  /** Sends all tracks of a stream as one publication. */
  async function send(stream: MediaStream, streamId: string = crypto.randomUUID(), screen = false) {
    const connection = new RTCPeerConnection({ bundlePolicy: 'max-bundle' })
    for (const track of stream.getTracks()) connection.addTrack(track, stream)
    const floor = { muted: false, floor: true }
    const media: WireMedia = {}
    // A kind without tracks is left out, and the server then asks for no permission for it.
    if (stream.getAudioTracks().length > 0) media.audio = { source: screen ? 'screen' : 'mic', ...floor }
    if (stream.getVideoTracks().length > 0) media.video = { source: screen ? 'screen' : 'camera', ...floor }
    const request: PublishRequest = { streamId, type: 'forward', media, sdp: await gathered(connection) }
    // The server makes its connection from the complete offer and answers once. If it refuses,
    // this throws and the connection is not returned.
    const { sdp } = await ask('publish', request)
    await connection.setRemoteDescription({ type: 'answer', sdp })
    return { streamId, connection }
  }

  /** Receives the picture of a stream. */
  async function watch({ userId: from, streamId }: WireStream) {
    const connection = new RTCPeerConnection()
    // A page that sends nothing needs this transceiver for its offer to contain a video section at
    // all.
    const { receiver } = connection.addTransceiver('video', { direction: 'recvonly' })
    const { sdp } = await ask('subscribe', {
      userId: from,
      subscriptionId: crypto.randomUUID(),
      media: { audio: { has: false }, video: { has: true, streamId } },
      sdp: await gathered(connection),
    })
    await connection.setRemoteDescription({ type: 'answer', sdp })
    // The track exists from the start, before any picture has arrived.
    return { connection, track: receiver.track }
  }

  // Leaving closes just the socket, without a logout: the server keeps the member for
  // SESSION_KEPT, eight seconds, and entering again with the same userId in that time resumes
  // them. Connections from send and watch are the caller's to close.
  return { room, ask, heard, send, watch, leave: () => socket.close() }
}
