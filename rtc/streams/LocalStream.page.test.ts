/*
 * Exercises `LocalStream` in a browser page with fake capture devices. Before each test a spy is
 * put around `getUserMedia` that still captures but records each granted track, so that `live` can
 * tell which ones are still on. Pictures and tones made by the page go through `samples`, which
 * are stopped after the test. A test that mocks `getUserMedia` itself replaces the recording spy
 * until the mocks are restored.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getMicrophones } from '../browser/devices'
import { movingPicture, tone, type Sample } from '../demo/samples'
import { RTC_ERROR_CODES } from '../errors'
import { Logger } from '../log/Logger'
import { StreamPubState, type LocalStreamConfig } from '../types/media'
import { LocalStream } from './LocalStream'

const logger = new Logger()
logger.setLogLevel(logger.LogLevel.NONE)
/**
 * For work that an event sets off, whose promise the test can't reach: the check is repeated until
 * it no longer throws.
 */
const until = (check: () => unknown) => vi.waitFor(check, { timeout: 10_000 })

/** Every track that a device or the screen has given. */
let captured: MediaStreamTrack[]
let samples: Sample[]
const devices = navigator.mediaDevices

beforeEach(() => {
  captured = []
  samples = []
  // Taken before the spy is installed, since the mock would otherwise call itself; bound, because
  // the browser's method needs its `MediaDevices` as `this`.
  const capture = devices.getUserMedia.bind(devices)
  vi.spyOn(devices, 'getUserMedia').mockImplementation(async (constraints) => {
    const stream = await capture(constraints)
    captured.push(...stream.getTracks())
    return stream
  })
})
afterEach(() => {
  vi.restoreAllMocks()
  for (const sample of samples) sample.stop()
})

/**
 * Counts only tracks from `getUserMedia`; screens and samples never get into `captured`.
 */
const live = () => captured.filter(({ readyState }) => readyState === 'live').map(({ kind }) => kind)
const create = (config: LocalStreamConfig = { audio: true, video: true }) => new LocalStream(config, logger)
const give = (sample: Sample) => {
  samples.push(sample)
  return sample.stream.getTracks()[0]!
}

test('captures camera and microphone, and lets them go', async () => {
  const stream = create()
  await stream.initialize()
  const { width, height, frameRate } = stream.getVideoTrack()!.getSettings()
  // No profile was set, so these are the values of the defaults, 480p for the picture and standard
  // for the sound.
  expect({ width, height, frameRate }).toEqual({ width: 640, height: 480, frameRate: 20 })
  expect([stream.hasAudio(), stream.hasVideo(), stream.getBitrate()]).toEqual([true, true, { audio: 40, video: 700 }])
  expect(stream.getDevicesInfoInUse().camera.label).toContain('fake')
  stream.close()
  expect(live()).toEqual([])
})

test('turns off what the browser grants after the stream was closed', async () => {
  const stream = create()
  // Not awaited, so that the stream can be closed while the browser is still capturing.
  const capture = stream.initialize()
  // it begins behind the captures before it
  await new Promise<void>(queueMicrotask)
  // Closing before that microtask would reject the capture without asking the browser, and
  // `captured` would stay empty.
  stream.close()
  await expect(capture).rejects.toMatchObject({ code: RTC_ERROR_CODES.INIT_STREAM_FAILED })
  // Both devices were granted after all, which gives the next check something to prove.
  expect(captured).toHaveLength(2)
  expect(live()).toEqual([])
})

test('tells why a capture failed', async () => {
  const refusal = new DOMException('Permission denied', 'NotAllowedError')
  vi.spyOn(devices, 'getUserMedia').mockRejectedValue(refusal)
  // The name and message of the browser's error are passed on under the library's own code.
  await expect(create().initialize()).rejects.toMatchObject({
    code: RTC_ERROR_CODES.INIT_STREAM_FAILED,
    name: 'NotAllowedError',
    message: 'Permission denied',
  })
})

test('takes given media where pages have no devices, as on plain http', async () => {
  vi.spyOn(navigator, 'mediaDevices', 'get').mockReturnValue(undefined as never)
  const stream = create()
  await expect(stream.initialize()).rejects.toMatchObject({ code: RTC_ERROR_CODES.INIT_STREAM_FAILED })
  // The failure before doesn't block this call: the chain of captures continues after a rejected
  // one.
  await stream.initialize(new MediaStream([give(movingPicture())]))
  expect(stream.hasVideo()).toBe(true)
})

test('ends a shared screen whose microphone is refused', async () => {
  const screen = movingPicture()
  samples.push(screen)
  vi.spyOn(devices, 'getDisplayMedia').mockResolvedValue(screen.stream)
  vi.spyOn(devices, 'getUserMedia').mockRejectedValue(new DOMException('Permission denied', 'NotAllowedError'))
  await expect(create({ screen: true, audio: true }).initialize()).rejects.toThrow('Permission denied')
  // The caller never received this stream, so nobody else could have turned the screen off.
  expect(screen.stream.getVideoTracks()[0]!.readyState).toBe('ended')
})

test('changes the microphone, and takes the old one again when that fails', async () => {
  const stream = create({ audio: true })
  await stream.initialize()
  const handleSwitch = vi.fn()
  stream.on('stream-switch-device', handleSwitch)
  // The "default" entry stands for one of the other devices, so it could pass for a switch to a
  // different microphone. The test needs two real ones.
  const [first, second] = (await getMicrophones(logger)).filter(({ deviceId }) => deviceId !== 'default')
  const used = stream.getDevicesInfoInUse().microphone.deviceId
  const other = used === first!.deviceId ? second! : first!

  await stream.switchDevice('audio', other.deviceId)
  expect(stream.getDevicesInfoInUse().microphone).toMatchObject({ deviceId: other.deviceId, label: other.label })
  expect(handleSwitch).toHaveBeenCalledWith(expect.objectContaining({ type: 'audio', track: stream.getAudioTrack() }))
  // One entry means that the old microphone was stopped and the new one is on.
  expect(live()).toEqual(['audio'])
  // This refusal is a plain string and comes before any capture, hence `toBe` and not a match on a
  // code.
  await expect(stream.switchDevice('audio', other.deviceId)).rejects.toBe('switch device is not supported same device')

  // The working microphone is stopped before the new one is tried, so after the failure it has to
  // be captured anew. The checks below therefore compare id and label, not the track itself.
  await expect(stream.switchDevice('audio', 'gone')).rejects.toMatchObject({
    code: RTC_ERROR_CODES.SWITCH_DEVICE_FAILED,
  })
  expect(stream.getDevicesInfoInUse().microphone.deviceId).toBe(other.deviceId)
  expect(stream.getAudioTrack()).toMatchObject({ readyState: 'live', label: other.label })
  stream.close()
})

test('captures again when a track ends though its camera is there', async () => {
  const stream = create({ video: true })
  await stream.initialize()
  // whether it's played or not
  const first = stream.getVideoTrack()!
  // The event alone doesn't end the track, which stays live until the recapture stops it.
  first.dispatchEvent(new Event('ended'))
  await until(() => expect(stream.getVideoTrack()).not.toBe(first))
  const box = document.createElement('div')
  document.body.append(box)
  await stream.play(box)
  const old = stream.getVideoTrack()!
  old.dispatchEvent(new Event('ended'))
  await until(() => expect(stream.getVideoTrack()).not.toBe(old))
  expect(old.readyState).toBe('ended')
  // Read anew at each call, because the element may have been given another stream.
  const played = () => (stream.getVideoElement()!.srcObject as MediaStream).getTracks()
  expect(played()).toEqual([stream.getVideoTrack()])
  await stream.initialize()
  // A whole new capture must also reach the element that is already playing, without leaving the
  // earlier track in it.
  expect(played()).toEqual([stream.getVideoTrack()])
  stream.close()
  box.remove()
  expect(live()).toEqual([])
})

test('opens the microphone beside a screen again, also while the screen is sent', async () => {
  const screen = movingPicture()
  samples.push(screen)
  vi.spyOn(devices, 'getDisplayMedia').mockResolvedValue(screen.stream)
  const stream = create({ screen: true, audio: true })
  await stream.initialize()
  const nothing = () => {}
  const changes = { added: async () => {}, removed: async () => {}, replaced: nothing, muted: nothing, closed: nothing }
  // With this follower both kinds count as published, so recovery runs as it would during sending.
  stream.follower = { ...changes, stateOf: () => StreamPubState.Published }
  const [picture, microphone] = [stream.getVideoTrack(), stream.getAudioTrack()!]
  microphone.dispatchEvent(new Event('ended'))
  await until(() => expect(stream.getAudioTrack()).not.toBe(microphone))
  // Only the kind that ended is captured again; asking for the screen anew would prompt the user.
  expect(stream.getVideoTrack()).toBe(picture)
  stream.close()
  expect(live()).toEqual([])
})

test('the same media given to two streams stays with one when the other gets another track', async () => {
  const picture = give(movingPicture())
  // Each stream puts the tracks into a `MediaStream` of its own, so they share the track but not
  // its container.
  const media = new MediaStream([picture])
  const [first, second] = [create(), create()]
  await Promise.all([first.initialize(media), second.initialize(media)])
  first.replaceTrack(give(movingPicture()))
  second.muteVideo()
  // Replacing doesn't stop the old track, so the second stream still has it. Muting there disables
  // only that track, not the replacement in the first stream.
  expect([second.getVideoTrack(), picture.enabled, first.getVideoTrack()!.enabled]).toEqual([picture, false, true])
})

test('opens the camera again after a picture that the page has made', async () => {
  const stream = create({ video: true })
  // This track has no device behind it, and the next `initialize` must still find a camera.
  await stream.initialize(new MediaStream([give(movingPicture())]))
  await stream.initialize()
  expect(stream.getDevicesInfoInUse().camera.label).toContain('fake')
  stream.close()
})

test('tells the end of the screen that is shared, not of an earlier one', async () => {
  const stream = create({ screen: true })
  const [first, second] = [give(movingPicture()), give(movingPicture())]
  await stream.initialize(new MediaStream([first]))
  stream.replaceTrack(second)
  const handleEnd = vi.fn()
  stream.on('screen-sharing-stopped', handleEnd)
  // The listener stays on the replaced track, so the handler has to compare the event's target
  // with the current picture.
  first.dispatchEvent(new Event('ended'))
  expect(handleEnd).not.toHaveBeenCalled()
  second.dispatchEvent(new Event('ended'))
  expect(handleEnd).toHaveBeenCalledTimes(1)
})

test('adds and removes tracks: by itself, or as the client answers', async () => {
  const stream = create({})
  // Refusals are thrown at once and not as a rejected promise, hence the function around the call.
  expect(() => stream.addTrack(give(movingPicture()))).toThrow('the local stream is not initialized yet')
  await stream.initialize(new MediaStream([give(tone())]))
  const picture = give(movingPicture())
  expect(() => stream.removeTrack(picture)).toThrow('the track to be removed is not being publishing')
  // Without a follower nobody has to agree, and the promise resolves once the track is taken.
  await stream.addTrack(picture)
  expect(stream.getVideoTrack()).toBe(picture)
  expect(() => stream.addTrack(give(movingPicture()))).toThrow('at most one audio track and one video track')

  await stream.removeTrack(picture)
  expect(stream.hasVideo()).toBe(false)

  const refuse = () => Promise.reject(new Error('no'))
  const nothing = () => {}
  const changes = { added: refuse, removed: refuse, replaced: nothing, muted: nothing, closed: nothing }
  // `Create` means that the kind isn't sent, which is the condition for taking the track back
  // after the refusal.
  stream.follower = { ...changes, stateOf: () => StreamPubState.Create }
  await expect(stream.addTrack(picture)).rejects.toMatchObject({
    code: RTC_ERROR_CODES.ADD_TRACK_FAILED,
    message: 'no',
  })
  // others would not see what the page sees
  expect(stream.hasVideo()).toBe(false)
  expect(() => stream.replaceTrack(picture)).toThrow('please use addTrack()')
  // Only adding succeeds from here on; `removed` still refuses.
  stream.follower.added = async () => {}
  await stream.addTrack(picture)
  await expect(stream.removeTrack(picture)).rejects.toMatchObject({
    code: RTC_ERROR_CODES.REMOVE_TRACK_FAILED,
    message: 'no',
  })
  await expect(stream.initialize()).rejects.toMatchObject({ code: RTC_ERROR_CODES.INVALID_OPERATION })
  // The refusal comes before any media is replaced, so the sound in use goes on.
  expect(stream.getAudioTrack()!.readyState).toBe('live')
})
