/** One person of the demonstration: what the library does for them, and a button for each thing. */
import type { BeautyManager, LocalStream, RemoteStream, RtcClient, TELVO as Library } from '../index'
import { pictureWithTone, type Sample } from './samples'

/**
 * The import above brings in types only, so the library itself must already be on the page as a
 * global when the code below first uses it.
 */
declare const TELVO: typeof Library

const query = new URLSearchParams(location.search)
const name = query.get('name') ?? 'Anna'
/** The media server that runs beside these pages. */
const server = await (await fetch('/media-server')).text()

const find = (selector: string) => document.querySelector<HTMLElement>(selector)!
const tell = (text: string) => (find('[role=status]').textContent = text)
find('h1').textContent = name

/**
 * Client and own stream are made anew on each entering, so nothing may touch them before enter has
 * run. The flags below are kept because streams that arrive later, and the next sample that is
 * drawn, have to follow them too.
 */
let client: RtcClient
let own: LocalStream
let sample: Sample | undefined
let screen: LocalStream | undefined
let beauty: BeautyManager | undefined
let isHearing = false
let isSmall = false
let isCutOut = false
const others = new Map<RemoteStream, HTMLElement>()

/** Camera and microphone, or a drawn picture and a tone. */
async function capture() {
  // Assigned before the camera is tried: when that fails, the same stream is initialized a second
  // time, now with the sample's tracks.
  own = TELVO.createStream({ userId: name, audio: true, video: true })
  if (query.has('camera')) {
    try {
      await own.initialize()
      return
    } catch (error) {
      console.warn('A drawn picture stands in for the camera', error)
    }
  }
  sample = pictureWithTone({ packed: isCutOut, hue: query.has('camera') ? 200 : 320 })
  await own.initialize(sample.stream)
}

async function enter() {
  tell('entering …')
  find('nav').inert = false
  showWhatWorks(true)
  isHearing = isSmall = false
  // addSwitch writes its own button's state after its change has returned, so "Cut out", which
  // enters from within its change, still ends up pressed when it was switched on.
  for (const button of document.querySelectorAll('[aria-pressed]')) button.setAttribute('aria-pressed', 'false')
  client = TELVO.createClient({ wsUrl: server, userId: name, sdkAppId: 'demo', userSig: 'demo' })
  client.on('connection-state-changed', ({ state }) =>
    tell(state === 'RECOVERY' ? 'connected again' : state.toLowerCase()),
  )
  client.on('error', ({ message }) => tell(message))
  client.on('stream-added', ({ stream }) =>
    attempt(() => client.subscribe(stream, { audio: true, video: true, small: isSmall })),
  )
  client.on('stream-subscribed', ({ stream }) => attempt(() => show(stream)))
  client.on('stream-removed', ({ stream }) => hide(stream))
  client.on('audio-volume', ({ result }) => {
    // The bars end at 50, so louder values show as full, and a stream that is missing from the
    // report falls back to 0.
    for (const [stream, place] of others)
      place.querySelector('progress')!.value = result.find((entry) => entry.stream === stream)?.audioVolume ?? 0
  })
  await capture()
  await own.play('own')
  await client.join({ roomId: 'demo', role: 'anchor', extra: { packed: isCutOut } })
  client.enableAudioVolumeEvaluation(200)
  await client.enableSmallStream()
  await client.publish(own)
}

async function leave() {
  await client.leave()
  for (const stream of [own, screen]) stream?.close()
  sample?.stop()
  // The next enter makes another own stream, and only an empty beauty lets beautify build a
  // manager for that one.
  beauty = undefined
  // hide deletes from the map during this loop, which a Map's iterator allows.
  for (const stream of others.keys()) hide(stream)
  showWhatWorks(false)
  tell('outside')
}

/** Who is outside can only come back. */
function showWhatWorks(isInside: boolean) {
  for (const button of document.querySelectorAll('button')) button.disabled = !isInside && button !== leaveSwitch
}

async function show(stream: RemoteStream) {
  const place = document.createElement('div')
  place.className = 'remote'
  place.append(Object.assign(document.createElement('progress'), { max: 50, title: 'Loudness' }))
  find('main').append(place)
  // Noted before playing starts, so that hide and the volume report find the place while play is
  // still pending.
  others.set(stream, place)
  stream.setPlayBackground('transparent') // whom the sender has cut out stands before this page's colours
  await stream.play(place, { muted: !isHearing })
}

function hide(stream: RemoteStream) {
  others.get(stream)?.remove()
  others.delete(stream)
}

async function share(isOn: boolean) {
  if (isOn) {
    screen = TELVO.createStream({ userId: name, screen: true })
    // the browser has a button of its own for that
    screen.on('screen-sharing-stopped', () => screenSwitch.click())
    await screen.initialize()
    await client.publish(screen)
  } else if (screen) {
    await client.unpublish(screen)
    screen.close()
  }
}

function beautify(isOn: boolean) {
  // Made once per stay. Later presses only change the strength, and off means 0 for all three
  // values while the manager is kept.
  if (!beauty) {
    beauty = TELVO.createBeauty()
    beauty.generateBeautyStream(own)
  }
  const strength = isOn ? 0.8 : 0
  beauty.setBeautyParam({ beauty: strength, brightness: strength, ruddy: strength })
}

/** The server breaks the socket; "lost" makes it forget this person's streams, too. */
const cut = (...how: string[]) =>
  fetch(`${server}/control/cut`, { method: 'POST', body: JSON.stringify([name, ...how]) })

/**
 * Never rejects: awaiting inside the try catches both direct throws and rejected promises and
 * turns them into status text. The queue in addButton depends on that, since one rejected link
 * would skip all later presses.
 */
async function attempt(work: () => unknown) {
  try {
    await work()
  } catch (error) {
    tell(error instanceof Error ? error.message : String(error))
  }
}

function addButton(label: string, press: (button: HTMLButtonElement) => unknown) {
  const button = Object.assign(document.createElement('button'), { textContent: label })
  // one after the other: a quick second press undoes the first
  let last = Promise.resolve()
  button.addEventListener('click', () => (last = last.then(() => attempt(() => press(button)))))
  find('nav').append(button)
  return button
}

/** A button that stays down; what it does is told whether it's down now. */
function addSwitch(label: string, change: (isOn: boolean) => unknown) {
  const button = addButton(label, async () => {
    // Read when the queue reaches this press, not at the click: two quick clicks on a raised
    // switch give true, then false.
    const isOn = button.getAttribute('aria-pressed') !== 'true'
    await change(isOn)
    button.setAttribute('aria-pressed', String(isOn))
  })
  button.setAttribute('aria-pressed', 'false')
  return button
}

const leaveSwitch = addSwitch('Leave', (isOn) => {
  isCutOut = false
  return isOn ? leave() : enter()
})
addSwitch('Hear others', (isOn) => {
  isHearing = isOn
  for (const stream of others.keys()) {
    const sound = stream.getAudioElement()
    if (sound) sound.muted = !isOn
  }
})
addSwitch('Mute', (isOn) => (isOn ? own.muteAudio() : own.unmuteAudio()))
addSwitch('Hide picture', (isOn) => (isOn ? own.muteVideo() : own.unmuteVideo()))
addSwitch('Beauty', beautify)
if (!query.has('camera'))
  addSwitch('Cut out', async (isOn) => {
    await leave()
    // Set between the two, because enter reads the flag twice: for the picture it draws and for
    // what the join announces.
    isCutOut = isOn
    await enter()
  })
const screenSwitch = addSwitch('Share screen', share)
addSwitch('Mark screens', (isOn) => (isOn ? client.startWaterMark({ fontSize: '28' }) : client.closeWaterMark()))
addSwitch('Receive small', (isOn) => {
  isSmall = isOn
  // screens come in one size
  const cameras = [...others.keys()].filter((stream) => stream.getType() === 'main')
  return Promise.all(cameras.map((stream) => client.setRemoteVideoStreamType(stream, isOn ? 'small' : 'big')))
})
addButton('Cut connection', () => cut())
addButton('Lose session', () => cut('lost'))

// Added last, after the awaited fetch at the top, so that entering finds the server's address and
// the switches in place. Messages from other origins are ignored.
addEventListener('message', ({ data, origin }) => {
  if (origin === location.origin && data === 'enter') void attempt(enter)
})
