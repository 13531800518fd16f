/**
 * People use the library at random, while devices come and go, sockets break and the server refuses. Once all is well
 * again and some time has passed, everybody's page must know what the server has, and get what the others send. When all
 * have left in the middle of something, nothing runs on.
 *
 * `WALKS=5000` in the environment tries more seeds, `SEED=17` shows the way of one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { MediaServer } from '../../service/media/MediaServer'
import { Clock } from './Clock'
import { Connection, forgetConnections, Sender } from './connections'
import { Devices, page, Stream, Track } from './devices'
import { judge, judgeEnd } from './judge'
import { maybe, Person, pick } from './Person'
import { Socket, Web } from './Socket'

// Vitest lifts this above the imports, so the media server already loads with the test's
// connections in place of its relay.
vi.mock('../../service/media/relay', () => import('./connections'))

const WALKS = Number(process.env.WALKS ?? 300)
const STEPS = 60
const LAST_STEPS = 6
/** Milliseconds until a lost socket is replaced. */
const RETRY = 3_000
/** Longer than anything that the library waits for. */
const REST = 90_000

/** Random numbers that come again with their seed. */
function randomFrom(seed: number) {
  let state = Math.imul(seed, 0x9e3779b1)
  return () => {
    // `>>> 0` keeps the state an unsigned 32-bit number, so the quotient is at least 0 and below
    // 1, as with `Math.random`: a state of 2 ** 31 gives 0.5.
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0
    return state / 2 ** 32
  }
}

const REFUSED = [
  'publish',
  'subscribe',
  'unpublish',
  'unsubscribe',
  'controlCommand',
  'subscribeControl',
  'switchPermission',
  'publishControl',
]
/**
 * Login and logout may stay without an answer, but are not among the requests that get refused.
 */
const UNANSWERED = [...REFUSED, 'login', 'logout']

function disturb(people: Person[], server: MediaServer, devices: Devices, log: (line: string) => void) {
  const { name } = pick(people)!
  const device = pick(['microphone 1', 'microphone 2', 'camera 1', 'camera 2'])!
  const [refused, unanswered] = [pick(REFUSED)!, pick(UNANSWERED)!]
  // The acts are closures, so just the drawn one runs. A silent web and failing captures stay so
  // until "all is well" is drawn or the walk heals everything.
  const disturbances: [what: string, act: () => void][] = [
    [`${name} loses the socket`, () => server.cut(name)],
    [`${name} loses the session`, () => server.cut(name, true)],
    [`${name} loses the media`, () => server.breakMedia(name)],
    ['the server starts again', () => people.forEach((person) => server.cut(person.name, true))],
    [`${refused} is refused`, () => server.fail(refused, 'refuse')],
    [`${unanswered} is not answered`, () => server.fail(unanswered, 'silence')],
    ['the web is silent', () => void (Web.isSilent = true)],
    [`captures fail`, () => void (devices.areFaulty = true)],
    [
      'all is well',
      () => {
        server.heal()
        Web.isSilent = devices.areFaulty = false
      },
    ],
    [`${device} goes`, () => devices.plug(device, false)],
    [`${device} comes`, () => devices.plug(device, true)],
    [`${name} is thrown out`, () => maybe(0.2) && server.drop(name, pick(['kicked', 'repeatlogin', 'disbanded'])!)],
    ['a track ends', () => pick(devices.captured)?.end()],
  ]
  const [what, act] = pick(disturbances)!
  // Logged before the act, so that the cause stands above its consequences.
  log(what)
  act()
}

async function walk(seed: number, names: string[]) {
  const clock = new Clock()
  const devices = new Devices()
  const lines: string[] = []
  const log = (line: string) => void lines.push(`${Math.round(clock.now)} ${line}`)
  // Whatever asks `Math.random` during the walk draws from the seed, which is what makes a walk
  // repeatable.
  vi.spyOn(Math, 'random').mockImplementation(randomFrom(seed))
  vi.stubGlobal('navigator', { userAgent: 'Mozilla/5.0 (X11; Linux x86_64) Chrome/140.0.0.0', mediaDevices: devices })
  // Time moves by `clock.pass` and not by waiting: the three rests alone make 270 seconds, while
  // the test allows one second a walk.
  for (const [name, work] of Object.entries(clock.functions)) vi.stubGlobal(name, work)
  // Connections are kept outside the walk, and those of the seed before would spoil the counts in
  // `judge`.
  forgetConnections()
  const server = new MediaServer()
  // Sockets are made through the global `WebSocket`, so server and log reach them as static
  // fields, set before there are people.
  Socket.server = server
  Socket.log = (line) => {
    // Leaves out heartbeats and shortens long values: `"sdp":"v=0"` becomes `"sdp"`.
    if (process.env.SEED && !/ping|pong/.test(line)) log(line.replaceAll(/"(sdp|userAgent)":("[^"]*"|{.*?}})/g, '"$1"'))
  }
  const people = names.map((name) => new Person(name, log, Web.sign))
  Track.handleUse = (track) => people.forEach((person) => person.judgeUse(track))
  for (let step = 0, hurry = 0; step < STEPS; step++, hurry--) {
    if (maybe(0.15)) disturb(people, server, devices, log)
    else pick(people)!.act()
    if (hurry > 0) await clock.pass(Math.random() * 200)
    else if (maybe(0.15)) {
      // whoever has lost a socket comes back about now
      await clock.pass(RETRY + Math.random() * 50)
      // The count drops once before the next step, so seven steps follow with pauses below 200 ms,
      // and acts fall into the midst of reconnecting.
      hurry = 8
    } else if (maybe(0.7)) await clock.pass(Math.random() * pick([10, 100, 1_000, 1_000, 10_000])!)
  }
  log('all is well, for good')
  for (const person of people) person.hurries = false
  // Everything must work again before the rest, or differences would be the disturbances' doing.
  server.heal()
  Web.isSilent = devices.areFaulty = false
  devices.plugAllIn()
  await clock.pass(REST)
  // what the server has refused is told again after a loss
  for (const { name } of people) server.cut(name)
  await clock.pass(REST)
  // Must come before anybody leaves, as it compares people who are still in the room.
  const faults = judge(people, server, devices)
  log('everybody leaves, in the middle of something')
  for (let step = 0; step < LAST_STEPS; step++) {
    pick(people)!.act()
    await clock.pass(Math.random() * 100)
  }
  // The pauses before this are below 100 ms, so requests may still be under way when everybody
  // ends.
  for (const person of people) person.end()
  await clock.pass(REST)
  // Gathered last, so that faults noted while leaving count, too.
  const seen = people.flatMap((person) => person.faults)
  return { faults: [...seen, ...faults, ...judgeEnd(people, server, devices, clock)], lines }
}

beforeEach(() => {
  const made = {
    document: page,
    MediaStream: Stream,
    RTCPeerConnection: Connection,
    WebSocket: Socket,
    fetch: Web.fetch,
  }
  // 3 is the value that the HTML standard gives this ready state.
  const senders = { RTCRtpSender: Sender, HTMLMediaElement: { HAVE_FUTURE_DATA: 3 } }
  for (const [name, value] of Object.entries({ ...made, ...senders })) vi.stubGlobal(name, value)
  // Node has no window to listen on; handlers given to these are dropped.
  vi.stubGlobal('addEventListener', () => {})
  vi.stubGlobal('removeEventListener', () => {})
})
// Also gives back the real timers and `Math.random`, which each walk replaces.
afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

test.each([
  ['two people', ['anna', 'ben']],
  ['three people', ['anna', 'ben', 'cleo']],
])('%s', { timeout: WALKS * 1_000 }, async (_who, names) => {
  // `SEED=17` makes the loop run for 17 alone; without it, seeds run from 1 to `WALKS`.
  const only = Number(process.env.SEED ?? 0)
  // Collected over all seeds, so that one run names each failing seed with its faults, ready to be
  // tried again.
  const found: string[][] = []
  for (let seed = only || 1; seed <= (only || WALKS); seed++) {
    const { faults, lines } = await walk(seed, names)
    if (only) console.log(lines.join('\n'))
    if (faults.length > 0) found.push([`SEED=${seed}`, ...faults])
  }
  expect(found).toEqual([])
})
