/*
 * Runs a whole SignalRoom against a fake WebSocket under fake timers, so that losses, retries and
 * time limits of many seconds pass at once. A test sets the answers of the fake server, enters a
 * room, breaks or silences the connection, moves the clock, and then reads the recorded requests
 * and callbacks. The server's state is static and shared by all sockets, because each reconnection
 * creates a new one; it is reset before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Logger } from '../log/Logger'
import { ResultCode, SimulcastType, StreamType } from '../types/media'
import { SignalRoom } from './SignalRoom'

const PERMISSION = { publish: { audio: true, video: true }, subscribe: true, control: true }

/** A server on the other end of every socket: answers what it's told to answer, keeps silent otherwise. */
class FakeSocket {
  /**
   * JsonRpcClient compares readyState with WebSocket.OPEN, and this class stands in for that
   * global; without the constant each request would count as lost.
   */
  static readonly OPEN = 1
  /**
   * Each reconnection replaces it, so after a loss it is the new socket.
   */
  static latest: FakeSocket
  /**
   * By method. A method without an entry gets no answer, which is how the tests provoke timeouts.
   */
  static answers: Partial<Record<string, object>> = {}
  static asked: { method: string; params: Record<string, unknown> }[] = []
  static isReachable = true
  static addresses: string[] = []
  /** Milliseconds until an answer comes. */
  static delay = 0

  readyState = 0
  lastId = ''
  onopen?: () => void
  onmessage?: (event: { data: string }) => void
  onclose?: (event: { code: number }) => void
  onerror?: () => void

  constructor(address: string) {
    FakeSocket.latest = this
    FakeSocket.addresses.push(address.replace(/\/pemra.*/, ''))
    // Opening waits for a timer because the client attaches its handlers only after the
    // constructor has returned.
    setTimeout(() => {
      if (!FakeSocket.isReachable) return this.onerror?.()
      this.readyState = FakeSocket.OPEN
      this.onopen?.()
    })
  }

  send(text: string) {
    const { id, method, params } = JSON.parse(text)
    // Pings are answered even when answers is empty, so a silent server fails by its request
    // timeouts and not by the heartbeat. The pong arrives within send, before the client sets the
    // timer for this ping; the next ping, 2 s later, clears that timer long before its 10 s are
    // over.
    if (method === 'ping') return this.tell({ method: 'pong' })
    FakeSocket.asked.push({ method, params })
    this.lastId = id
    const answer = FakeSocket.answers[method]
    // Answer and delay are read at the time of sending: a test that changes them afterwards leaves
    // requests under way untouched.
    if (answer) setTimeout(() => this.tell({ jsonrpc: '2.0', id, ...answer }), FakeSocket.delay)
  }

  tell(message: object) {
    // The client takes its handlers off a socket it gives up, so an answer that comes later on
    // such a socket goes nowhere.
    this.onmessage?.({ data: JSON.stringify(message) })
  }

  /**
   * Calls no onclose: the client has removed its handlers before it closes a socket itself.
   */
  close() {
    this.readyState = 3
  }

  /**
   * A loss that the client did not ask for; 1006 is the code of a connection that ended without a
   * close frame.
   */
  break() {
    this.readyState = 3
    this.onclose?.({ code: 1006 })
  }
}

const loggedIn = (sessionTimeout = false) => ({ result: { room: { roomId: 'room', sessionTimeout } } })
const asked = (method: string) => FakeSocket.asked.filter((request) => request.method === method)

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('WebSocket', FakeSocket)
  // Built anew for each test, since tests write single entries into it.
  const answers = { login: loggedIn(), logout: { result: {} } }
  Object.assign(FakeSocket, { asked: [], addresses: [], delay: 0, isReachable: true, answers })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

async function enterRoom() {
  const logger = new Logger()
  logger.setLogLevel(logger.LogLevel.NONE)
  const callbacks = {
    onNotice: vi.fn(),
    onMuteLocal: vi.fn(),
    connectionRecoveryCb: vi.fn(async () => ({ publications: new Map(), subscriptions: new Map() })),
    onWsStateChange: vi.fn(),
    onError: vi.fn(),
    onWsReconnectFailed: vi.fn(),
  }
  const userAgent = {
    sdk: { type: '', version: '' },
    device: { osName: '', osVersion: '', netType: '' },
    capabilities: { isp: '', location: '', trikleIce: false, secure: true },
  }
  const user = { roomId: 'room', userId: 'me', appId: 'app', userSig: 's', serverUrl: 'ws://first' }
  const servers = { findServerUrl: async () => 'ws://second', serverCount: 2 }
  const room = new SignalRoom(
    { ...user, ...servers, login: { permission: PERMISSION, userAgent, userData: {} } },
    callbacks,
    logger,
  )
  // Not awaited here, and returned inside an object, as an async function would otherwise wait for
  // it: some tests need the entry while it is still pending. With no delay, 10 ms are enough for
  // the socket to open and the login to be answered.
  const entering = room.enter()
  await vi.advanceTimersByTimeAsync(10)
  return { room, callbacks, entering }
}

function publish(room: SignalRoom) {
  const onAnswer = vi.fn()
  const info = { audio: { source: 1, muted: false, floor: true } }
  room.publishStream('sound', { streamType: StreamType.ForwardStream, offerSdp: 'offer', info, onAnswer })
  return onAnswer
}

/**
 * The first retry comes 3 s after the loss, so the usual 4 s leave one second for the new socket
 * and the login.
 */
const lose = async (seconds = 4) => {
  FakeSocket.latest.break()
  await vi.advanceTimersByTimeAsync(seconds * 1000)
}

// The limit for an entry is shorter than the 20 s that the client gives any request, so it runs
// out before the connection is given up.
test('a login that is never answered ends after 10 s', async () => {
  FakeSocket.answers = {}
  const { entering } = await enterRoom()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await entering).toEqual({ code: ResultCode.Timeout, message: 'login timeout' })
})

test('who was there first is told first, and only what still holds', async () => {
  const person = (userId: string) => ({ userId, previousRoomId: '' })
  const gone = { userId: 'ben', streamId: 'b1', type: 'forward' }
  // The login answer still lists b1, which a notice removes before anything is told. Two streams
  // are named in all, yet a single add is expected.
  const room = { roomId: 'room', participants: [person('anna'), person('ben')], streams: [gone] }
  FakeSocket.answers.login = { result: { room } }
  const { callbacks } = await enterRoom()
  const tell = (params: object) => FakeSocket.latest.tell({ method: 'stream', params })
  tell({ type: 'add', userId: 'anna', streamId: 'a1', data: { type: 'forward' } })
  tell({ type: 'remove', userId: 'ben', streamId: 'b1' })
  await vi.advanceTimersByTimeAsync(300)
  expect(callbacks.onNotice.mock.calls.map(([notice]) => notice.type)).toEqual(['join', 'join', 'add', 'remove'])
})

test('a logout that is never answered ends after 10 s', async () => {
  const { room } = await enterRoom()
  // Emptied after the entry, so that the login succeeds and the logout alone meets silence.
  FakeSocket.answers = {}
  const leaving = room.exit()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await leaving).toEqual({ code: ResultCode.Failed, message: 'logout timeout' })
})

test('a request that is never answered costs the connection first, then fails', async () => {
  const { room, callbacks } = await enterRoom()
  const onAnswer = publish(room)
  // The first request is given up after 20 s and the retry follows 3 s later, so the second
  // publish goes out at about 23 s. Its own 20 s end at about 43 s, within the next step.
  await vi.advanceTimersByTimeAsync(24_000)
  expect(callbacks.onWsStateChange).toHaveBeenCalledWith('CONNECTED', 'DISCONNECTED')
  expect(asked('publish')).toHaveLength(2)
  expect(onAnswer).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(onAnswer).toHaveBeenCalledExactlyOnceWith(ResultCode.Failed, 'publish timeout', { id: 'sound' })
})

test('what was given up is withdrawn when it comes after all', async () => {
  const { room } = await enterRoom()
  const onAnswer = publish(room)
  await vi.advanceTimersByTimeAsync(24_000)
  // Taken after the reconnection, so this socket carried the second publish, and lastId is that
  // request's id.
  const { latest } = FakeSocket
  await vi.advanceTimersByTimeAsync(20_000)
  expect(onAnswer).toHaveBeenCalledOnce()
  // A timeout alone withdraws nothing; the unpublish waits until the late answer shows that the
  // server has opened the stream.
  expect(asked('unpublish')).toEqual([])
  latest.tell({ jsonrpc: '2.0', id: latest.lastId, result: { streamId: 'sound', sdp: 'answer' } })
  await vi.advanceTimersByTimeAsync(10)
  expect(asked('unpublish')).toEqual([{ method: 'unpublish', params: { id: 'sound' } }])
})

test('what is called off while the server opens it is closed after that', async () => {
  FakeSocket.answers.publish = { result: { streamId: 'sound', sdp: 'answer' } }
  FakeSocket.answers.unpublish = { result: {} }
  const { room } = await enterRoom()
  // Set after the entry, so the login is not slowed. The publish is answered at 1 s, the unpublish
  // goes out then, and its answer comes at 2 s.
  FakeSocket.delay = 1_000
  publish(room)
  const done = vi.fn()
  room.unpublishStream('sound', done)
  await vi.advanceTimersByTimeAsync(900)
  expect(asked('unpublish')).toEqual([])
  await vi.advanceTimersByTimeAsync(2_000)
  expect(asked('unpublish')).toHaveLength(1)
  expect(done).toHaveBeenCalledWith(ResultCode.Success, null)
})

test('a slow way back is no refusal', async () => {
  const { callbacks } = await enterRoom()
  // Retry after 3 s plus 17 s for the login makes 20 s, within the 21 s. That is longer than the
  // 10 s of a first entry but below the client's 20 s for one request.
  FakeSocket.delay = 17_000
  await lose(21)
  expect(callbacks.connectionRecoveryCb).toHaveBeenCalledOnce()
  FakeSocket.answers = {}
  // Each unanswered login costs a connection after 20 s and is then tried again; a few such rounds
  // stay far below the 30 retries.
  await lose(60)
  expect(callbacks.onWsReconnectFailed).not.toHaveBeenCalled()
})

test('a server that stays away is replaced by the next one', async () => {
  await enterRoom()
  FakeSocket.isReachable = false
  // The retry at 3 s goes to the known server, where the session is kept; only the one at 6 s asks
  // for another.
  await lose(7)
  expect(FakeSocket.addresses).toEqual(['ws://first', 'ws://first', 'ws://second'])
})

test('an entry fails when no server can be reached', async () => {
  FakeSocket.isReachable = false
  const { entering } = await enterRoom()
  // Without an earlier connection the first retry, after 3 s, already goes to the other server;
  // when that fails too, both attempts are used up.
  await vi.advanceTimersByTimeAsync(4_000)
  expect(await entering).toEqual({ code: ResultCode.Failed, message: 'WebSocket connect failed' })
  expect(FakeSocket.addresses).toEqual(['ws://first', 'ws://second'])
})

// The last row is sent as a frame with neither result nor error, unlike a missing entry, which
// would mean silence.
test.each([{ result: {} }, { result: null }, { result: { room: { streams: [1] } } }, {}])(
  'an answer that makes no sense is a refusal: %j',
  async (answer) => {
    FakeSocket.answers = { login: answer, publish: answer }
    const { entering } = await enterRoom()
    expect(await entering).toMatchObject({ code: ResultCode.Failed, message: expect.stringContaining('no sense') })
    // The login has to succeed again, because the second half needs a room that was entered.
    FakeSocket.answers.login = loggedIn()
    const onAnswer = publish((await enterRoom()).room)
    await vi.advanceTimersByTimeAsync(10)
    expect(onAnswer).toHaveBeenCalledWith(ResultCode.Failed, expect.stringContaining('no sense'), { id: 'sound' })
  },
)

test('what lost its answer is asked again, what was asked during the loss follows', async () => {
  const { room } = await enterRoom()
  publish(room)
  const done = vi.fn()
  FakeSocket.latest.break()
  room.mute('audio', true, 'sound', done)
  room.switchPermission({ ...PERMISSION, control: false }, done)
  // There is no answer for controlCommand, so the mute can succeed only through the repeated
  // publish, and the permission through the repeated login.
  FakeSocket.answers = { login: loggedIn(), publish: { result: { streamId: 'sound', sdp: 'answer' } } }
  await vi.advanceTimersByTimeAsync(4_000)
  expect(asked('publish')).toHaveLength(2)
  expect(asked('publish')[1]!.params).toMatchObject({ streamId: 'sound', media: { audio: { muted: true } } })
  expect(asked('login')[1]!.params).toMatchObject({ permission: { control: false } })
  expect(done.mock.calls).toEqual([
    [ResultCode.Success, null],
    [ResultCode.Success, null],
  ])
})

test('a dropped session goes on under the new ids and offers', async () => {
  FakeSocket.answers.subscribe = { result: { subscriptionId: 'old', sdp: 'answer' } }
  FakeSocket.answers.unsubscribe = { result: {} }
  const { room, callbacks } = await enterRoom()
  const wish = { publisherUserId: 'anna', streamId: 'a1', hasAudio: false, hasVideo: true, offerSdp: 'offer' }
  const onAnswer = vi.fn()
  room.subscribeStream('old', { ...wish, type: SimulcastType.BigStream, onAnswer })
  await vi.advanceTimersByTimeAsync(10)
  // The key is the id before the loss, the value holds the one that signalling uses from then on.
  const subscriptions = new Map([['old', { id: 'new', sdp: 'second offer', onTaken: vi.fn() }]])
  callbacks.connectionRecoveryCb.mockResolvedValue({ publications: new Map(), subscriptions })
  FakeSocket.answers.login = loggedIn(true)
  await lose()
  expect(asked('subscribe')[1]!.params).toMatchObject({ subscriptionId: 'new', sdp: 'second offer' })
  expect(onAnswer).toHaveBeenCalledTimes(2)
  room.unsubscribeStream('new', vi.fn())
  // No time passes in between: the request goes out within the call, under the new id alone.
  expect(asked('unsubscribe')).toEqual([{ method: 'unsubscribe', params: { id: 'new' } }])
})

test('who leaves during a recovery is gone after it', async () => {
  const { callbacks } = await enterRoom()
  await vi.advanceTimersByTimeAsync(300)
  const participants = [{ userId: 'anna', previousRoomId: '' }]
  FakeSocket.answers.login = { result: { room: { roomId: 'room', participants } } }
  callbacks.connectionRecoveryCb.mockImplementation(async () => {
    // The leave arrives after a login answer that still lists anna and before the recovery is
    // done; it must be neither dropped nor undone by that list.
    FakeSocket.latest.tell({ method: 'participant', params: { type: 'leave', userId: 'anna' } })
    return { publications: new Map(), subscriptions: new Map() }
  })
  await lose()
  expect(callbacks.onNotice.mock.calls.map(([notice]) => notice.type)).toEqual(['join', 'leave'])
})

test('what the server has not heard of under its new id is closed without it', async () => {
  FakeSocket.answers.subscribe = { result: { subscriptionId: 'old', sdp: 'answer' } }
  const { room, callbacks } = await enterRoom()
  const wish = { publisherUserId: 'anna', streamId: 'a1', hasAudio: true, hasVideo: false, offerSdp: 'offer' }
  room.subscribeStream('old', { ...wish, type: false, onAnswer: vi.fn() })
  await vi.advanceTimersByTimeAsync(10)
  FakeSocket.answers.login = loggedIn(true)
  callbacks.connectionRecoveryCb.mockImplementation(async () => {
    // The connection breaks while the new offers are being made, so the subscription takes its new
    // id but is not asked for under it.
    FakeSocket.latest.break()
    const subscriptions = new Map([['old', { id: 'new', sdp: 'second offer', onTaken: vi.fn() }]])
    return { publications: new Map(), subscriptions }
  })
  // The retry at 3 s logs in and is broken at once, and the next would come at about 6 s: at 3.5 s
  // the room is offline.
  await lose(3.5)
  const done = vi.fn()
  room.unsubscribeStream('new', done)
  // Succeeds without a connection, since there is nothing on the server to close under this id.
  expect(done).toHaveBeenCalledWith(ResultCode.Success, null)
})

test('what is asked of a stream that ends during a loss fails', async () => {
  FakeSocket.answers.subscribe = { result: { subscriptionId: 'old', sdp: 'answer' } }
  const { room } = await enterRoom()
  const wish = { publisherUserId: 'anna', streamId: 'a1', hasAudio: false, hasVideo: true, offerSdp: 'offer' }
  room.subscribeStream('old', { ...wish, type: SimulcastType.BigStream, onAnswer: vi.fn() })
  await vi.advanceTimersByTimeAsync(10)
  FakeSocket.latest.break()
  const done = vi.fn()
  room.switchSimulcast('old', SimulcastType.SmallStream, done)
  room.forgetSubscription('old')
  // The waiting switch is settled within forgetSubscription, without any time passing, and just
  // once.
  expect(done).toHaveBeenCalledExactlyOnceWith(ResultCode.Failed, 'closed')
})

test('a page that is left and brought back twice has one connection', async () => {
  const { room } = await enterRoom()
  room.exitAtOnce()
  room.exitAtOnce()
  await vi.advanceTimersByTimeAsync(4_000)
  // One address from the entry and a single further one, although the call came twice.
  expect(FakeSocket.addresses).toHaveLength(2)
})

test('a refused way back counts as none', async () => {
  const { callbacks } = await enterRoom()
  FakeSocket.answers.login = { error: { message: 'no' } }
  await lose()
  // A refusal ends the retries at the first one, where silence or an unreachable server would go
  // on to the next.
  expect(callbacks.onWsReconnectFailed).toHaveBeenCalledOnce()
})

test('30 retries are made, the first ones quickly', async () => {
  const { callbacks } = await enterRoom()
  FakeSocket.isReachable = false
  // The delay is 3 s for retry counts 0 to 10 and 13 s from 11 on, as round(11 / 2) + 1 is 7. That
  // makes 11 short and 19 long waits; after 18 long ones, 29 retries are made, and the added
  // second covers the time the sockets take to fail.
  await lose(11 * 3 + 18 * 13 + 1)
  expect(callbacks.onWsReconnectFailed).not.toHaveBeenCalled()
  // The last long wait brings the 30th retry, and its failure reports the end.
  await vi.advanceTimersByTimeAsync(13_000)
  expect(callbacks.onWsReconnectFailed).toHaveBeenCalledOnce()
})
