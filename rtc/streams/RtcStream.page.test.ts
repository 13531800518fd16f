/*
 * Plays generated media in real page elements and checks what comes of it: pixels of captured
 * frames, elements left in the place, events and rejections. Most cases get a stream and a place
 * from one helper and poll until the drawing has caught up. Whatever a test opens goes into a
 * shared list that is emptied after it. That matters because the streams share one user id and the
 * player box is looked up by that id in the whole document, so a leftover box would be taken over
 * by the next test.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { movingPicture, pictureWithTone, type Sample } from '../demo/samples'
import { RTC_ERROR_CODES } from '../errors'
import { Logger } from '../log/Logger'
import { type MediaKind, RemoteSubscribeState, SCREEN_STREAM, SimulcastType, type StreamConfig } from '../types/media'
import { RemoteStream } from './RemoteStream'
import { RtcStream } from './RtcStream'

const logger = new Logger()
logger.setLogLevel(logger.LogLevel.NONE)
const until = (check: () => unknown) => vi.waitFor(check, { timeout: 10_000 })

let ends: (() => void)[] = []
afterEach(() => {
  // Mocks go first, so that the closing below runs with the real browser methods. `splice(0)`
  // empties the list as it hands it over, so nothing is ended twice.
  vi.restoreAllMocks()
  for (const end of ends.splice(0)) end()
})

/** A remote stream with this sample as its media, and a place of 320 × 240 to play it in. */
function remote(sample: Sample, config: StreamConfig = {}) {
  // `config` is spread last, so a test can replace the type or the media.
  const stream = new RtcStream({ userId: 'anna', type: 'main', mediaStream: sample.stream, ...config }, logger)
  stream.isRemote = true
  // `play` chooses what to start by these flags and not by the tracks, so they have to match the
  // sample.
  stream.setHasVideo(sample.stream.getVideoTracks().length > 0)
  stream.setHasAudio(sample.stream.getAudioTracks().length > 0)
  const place = document.createElement('div')
  place.style.cssText = 'width: 320px; height: 240px'
  document.body.append(place)
  ends.push(
    () => stream.close(),
    () => sample.stop(),
    () => place.remove(),
  )
  return { stream, place }
}

/** Colour and opacity of the frame's middle and of its corner. */
async function frameOf(stream: RtcStream) {
  const image = new Image()
  // Without a video player there is no frame; the decoding then rejects, and `until` tries again.
  image.src = stream.getVideoFrame()!
  await image.decode()
  const canvas = new OffscreenCanvas(image.width, image.height)
  const pen = canvas.getContext('2d')!
  pen.drawImage(image, 0, 0)
  const at = (x: number, y: number) => [...pen.getImageData(x, y, 1, 1).data]
  // The corner is read two pixels in, which lies in the coloured left half of an image from
  // `halfOf`.
  return { size: [image.width, image.height], middle: at(image.width / 2, image.height / 2), corner: at(2, 2) }
}

/** An image whose left half has this colour; the right one is clear. */
const halfOf = (color: string) => {
  const canvas = document.createElement('canvas')
  const pen = canvas.getContext('2d')!
  pen.fillStyle = color
  pen.fillRect(0, 0, canvas.width / 2, canvas.height)
  const image = new Image()
  image.src = canvas.toDataURL()
  return image
}

/**
 * The cases hand these very arrays on, and the test compares them by identity: `corner === blue`
 * is what turns mixing on.
 */
const clear = [0, 0, 0, 0]
const blue = [0, 0, 255, 255]

test.each<[string, HTMLImageElement | undefined, number[]]>([
  ['before the box', undefined, clear],
  ['before a picture that the page shows', halfOf('blue'), clear],
  ['before a picture that is mixed in', halfOf('blue'), blue],
])('cuts a person out: %s', async (_where, background, corner) => {
  const { stream, place } = remote(movingPicture({ packed: true }))
  stream.setIsAlphaChannels(true)
  if (background) stream.setVirtualBackground(background, corner === blue)
  await stream.play(place)
  await until(async () => {
    const frame = await frameOf(stream)
    expect(frame).toMatchObject({ size: [640, 480], corner })
    // Only the opacity is checked, as the person's colours don't matter here.
    expect(frame.middle[3]).toBe(255)
  })
  const isBehind = place.querySelector('canvas')!.style.background !== ''
  // Of the three cases only the second expects a CSS background: the first has no image, and the
  // third has it drawn into the canvas.
  expect(isBehind).toBe(background !== undefined && corner === clear)

  stream.muteVideo()
  await until(async () => expect((await frameOf(stream)).middle).toEqual(clear))
  stream.unmuteVideo()
  await until(async () => expect((await frameOf(stream)).middle[3]).toBe(255))
})

test('whoever is hidden before they arrive stays so, and so does their background', async () => {
  const { stream, place } = remote(movingPicture({ packed: true }))
  const [track] = stream.mediaStream!.getVideoTracks()
  // The flag for video stays set, so `play` still starts the picture once `take` has brought the
  // track back.
  stream.mediaStream = undefined
  expect(stream.muteVideo()).toBe(false)
  stream.setIsAlphaChannels(true)
  stream.setVirtualBackground(halfOf('blue'))
  stream.take('video', track!)
  await stream.play(place)
  const isShown = () => [track!.enabled, place.querySelector('canvas')!.style.background !== '']
  expect(isShown()).toEqual([false, false])
  stream.unmuteVideo()
  expect(isShown()).toEqual([true, true])
})

test('tells in the box alone that there is no WebGL', async () => {
  const { stream, place } = remote(movingPicture({ packed: true }))
  stream.setIsAlphaChannels(true)
  const page = document.body.childElementCount
  // Every canvas is refused a context from here on, until `afterEach` restores the method.
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(null)
  await stream.play(place)
  expect(place.textContent).toContain("It doesn't appear your computer can support WebGL.")
  expect(document.body.childElementCount).toBe(page)
  stream.stop()
  expect(place.textContent).toBe('')
})

test.each([
  ['the sound', 'audio', 'video'],
  ['the picture', 'video', 'audio'],
] as const)(
  'tells that the browser wants a gesture before there is sound, when %s came first',
  async (_case, first, second) => {
    const sample = pictureWithTone()
    const place = document.createElement('div')
    document.body.append(place)
    // A plain `RtcStream` never expects sound that is yet to come; this subclass does while audio
    // is being subscribed.
    const stream = new RemoteStream({ userId: 'anna', type: 'main' }, logger)
    ends.push(
      () => stream.close(),
      () => sample.stop(),
      () => place.remove(),
    )
    const handleError = vi.fn()
    stream.on('error', handleError)
    // whether a browser refuses by itself hangs on what the tests before have pressed
    vi.spyOn(HTMLMediaElement.prototype, 'play').mockRejectedValue(new DOMException('', 'NotAllowedError'))
    for (const kind of [first, second]) {
      // Any id but an empty one counts as an offer, so the name of the kind will do.
      stream.offer(kind, kind)
      stream.setSubState(kind, RemoteSubscribeState.Subscribing)
    }
    const take = (kind: MediaKind) =>
      stream.take(
        kind,
        sample.stream.getTracks().find((track) => track.kind === kind)!,
      )
    take(first)
    // Not awaited: with the picture first, `play` waits for the sound that only the next `take`
    // brings. It runs up to that wait before it returns, so `take` already finds the promise to
    // settle.
    const playing = stream.play(place)
    take(second)
    const refusal = expect.objectContaining({ code: RTC_ERROR_CODES.PLAY_NOT_ALLOWED })
    await expect(playing).rejects.toEqual(refusal)
    expect(handleError).toHaveBeenCalledWith(refusal)
  },
)

test("a stream that plays in the place of its user's earlier one stays when that one is closed", async () => {
  const [earlier, later] = [remote(movingPicture()), remote(movingPicture())]
  await earlier.stream.play(earlier.place)
  // Both streams belong to the same user, so this one moves into the box that is there. Closing
  // the earlier stream keeps the box as long as it holds a video.
  await later.stream.play(earlier.place)
  earlier.stream.close()
  expect(earlier.place.querySelectorAll('video')).toHaveLength(1)
  later.stream.close()
  expect(earlier.place.childElementCount).toBe(0)
})

test('a later wish adds to the first', () => {
  const stream = new RemoteStream({ userId: 'anna' }, logger)
  stream.want({ audio: true })
  // `audio: false` takes nothing back, since `false || true` is true.
  stream.want({ audio: false, video: true, small: true })
  expect(stream.wanted).toEqual({ audio: true, video: true, layer: SimulcastType.SmallStream })
})

test('refuses what makes no sense at once', async () => {
  const { stream, place } = remote(movingPicture())
  const refusal = expect.objectContaining({ code: RTC_ERROR_CODES.INVALID_PARAMETER })
  // The box is looked for before the stream counts as playing, so the valid `play` below isn't
  // turned away as a duplicate.
  await expect(stream.play('nowhere')).rejects.toEqual(refusal)
  expect(() => stream.setAudioVolume(100)).toThrow(refusal)
  await stream.play(place)
  expect(place.querySelectorAll('video')).toHaveLength(1)
})

test('plays once at a time, and again after a stop', async () => {
  const { stream, place } = remote(movingPicture())
  const states = vi.fn()
  stream.on('player-state-changed', states)
  for (let round = 0; round < 2; round++) {
    await stream.play(place)
    await stream.play(place)
    expect(place.querySelectorAll('video')).toHaveLength(1)
    stream.stop()
    expect(place.children).toHaveLength(0)
  }
  expect(states).toHaveBeenCalledWith({ type: 'video', state: 'PLAYING', reason: 'playing' })
})

test('goes on by itself when the browser pauses it, five times', async () => {
  const { stream, place } = remote(movingPicture())
  await stream.play(place)
  const video = stream.getVideoElement()!
  // Pauses 1 to 5 are undone; the sixth lasts.
  for (let pauses = 1; pauses <= 6; pauses++) {
    const paused = new Promise((resolve) => video.addEventListener('pause', resolve, { once: true }))
    video.pause()
    await paused
    await Promise.resolve()
    expect(video.paused).toBe(pauses === 6)
  }
})

test('marks a shared screen until the mark is closed', async () => {
  const { stream, place } = remote(movingPicture(), { type: SCREEN_STREAM })
  // No player exists yet, so this only stores the image; the copy is made when `play` creates the
  // player.
  await stream.startWaterMark({ fontColor: 'blue', fontSize: '20', fontType: 'serif' }, halfOf('blue'))
  await stream.play(place)
  await until(async () => expect(await frameOf(stream)).toMatchObject({ size: [640, 480], corner: blue }))
  const frame = stream.getVideoFrame()
  // A changed frame shows that the marked copy moves on and isn't a still.
  await until(() => expect(stream.getVideoFrame()).not.toBe(frame))

  // the picture ends, and another one comes
  stream.stopVideo()
  const next = movingPicture()
  ends.push(() => next.stop())
  // The stream still counts as playing, so `take` starts a new player, and the existing mark is
  // given the new track.
  stream.take('video', next.stream.getVideoTracks()[0]!)
  await until(async () => expect(await frameOf(stream)).toMatchObject({ size: [640, 480], corner: blue }))
  const second = stream.getVideoFrame()
  await until(() => expect(stream.getVideoFrame()).not.toBe(second))
  stream.closeWaterMark()
  await until(async () => expect((await frameOf(stream)).corner).not.toEqual(blue))

  // The earlier mark is gone, so this makes a new one, which `close` has to stop as well.
  const marked = await stream.getWaterStreamStream(halfOf('blue'))
  stream.close()
  expect(marked.active).toBe(false)
})
