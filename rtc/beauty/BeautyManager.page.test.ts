/*
 * Runs the beauty filter in a real page, on a drawn picture or an opened camera, and checks which
 * track the stream holds after each step. Pixels are compared only in the first test; the others
 * look at track identity and labels. Waiting is needed wherever the worker or a reopened camera
 * has a part in the outcome.
 */
import { expect, test, vi } from 'vitest'
import { Logger } from '../log/Logger'
import { LocalStream } from '../streams/LocalStream'
import { BeautyManager } from './BeautyManager'

const logger = new Logger()
logger.setLogLevel(logger.LogLevel.NONE)
const until = (check: () => unknown) => vi.waitFor(check, { timeout: 10_000 })
const SIZE = 240

/** A grey picture with specks, sent again and again. */
function specks() {
  const canvas = Object.assign(document.createElement('canvas'), { width: SIZE, height: SIZE })
  const pen = canvas.getContext('2d')!
  const image = pen.createImageData(SIZE, SIZE)
  for (let place = 0; place < SIZE * SIZE; place++) {
    // The two greys lie 17 of 255 apart, so the shader weighs an unlike neighbour with exp(-0.8),
    // about 0.45: near enough to be smoothed rather than kept as an edge.
    const grey = Math.random() > 0.5 ? 119 : 136
    image.data.set([grey, grey, grey, 255], place * 4)
  }
  const draw = () => pen.putImageData(image, 0, 0)
  draw()
  // A captured canvas sends a frame only when it is painted, so without redrawing no frame would
  // follow a change of the params.
  const timer = setInterval(draw, 50)
  return { stream: canvas.captureStream(), stop: () => clearInterval(timer) }
}

/** Of the stream's picture: mean red and green, and how much neighbouring points differ. */
async function measure(stream: LocalStream) {
  const image = new Image()
  image.src = stream.getVideoFrame()!
  await image.decode()
  const pen = new OffscreenCanvas(SIZE, SIZE).getContext('2d')!
  pen.drawImage(image, 0, 0)
  const { data } = pen.getImageData(0, 0, SIZE, SIZE)
  const mean = (value: (place: number) => number) => {
    let sum = 0
    // Starts at the second point, because roughness compares each point with the one before it.
    for (let place = 4; place < data.length; place += 4) sum += value(place)
    return sum / (SIZE * SIZE)
  }
  return {
    red: mean((place) => data[place]!),
    green: mean((place) => data[place + 1]!),
    roughness: mean((place) => Math.abs(data[place]! - data[place - 4]!)),
  }
}

test('smooths, brightens and tints a picture, gives it back, and ends with its stream', async () => {
  const picture = specks()
  const stream = new LocalStream({ video: true }, logger)
  await stream.initialize(picture.stream)
  const camera = stream.getVideoTrack()!
  const box = document.createElement('div')
  document.body.append(box)
  await stream.play(box)
  const own = await measure(stream)

  stream.muteVideo()
  const manager = new BeautyManager(logger)
  // a second time changes nothing
  for (let time = 0; time < 2; time++) expect(manager.generateBeautyStream(stream)).toBe(stream)
  stream.unmuteVideo()
  // Needs the unmuting above, as params are refused for a disabled track. The mean grey of 0.5
  // becomes 1 - 0.5^1.7, about 0.69; tinted, that is roughly 194 red and 168 green, well past the
  // margins of 10.
  manager.setBeautyParam({ beauty: 1, brightness: 1, ruddy: 1 })
  await until(async () => {
    const treated = await measure(stream)
    expect(treated.roughness).toBeLessThan(own.roughness * 0.6)
    expect(treated.green).toBeGreaterThan(own.green + 10)
    expect(treated.red).toBeGreaterThan(treated.green + 10)
  })

  // All zero swaps the camera back within the call, so no waiting is needed.
  manager.setBeautyParam({ beauty: 0, brightness: 0, ruddy: 0 })
  expect(stream.getVideoTrack()).toBe(camera)
  manager.setBeautyParam({ beauty: 0, brightness: 0.5, ruddy: 0 })
  expect(stream.getVideoTrack()).not.toBe(camera)

  stream.close()
  await until(() => expect(camera.readyState).toBe('ended'))
  picture.stop()
  box.remove()
})

test('never puts a camera back in the place of another picture', async () => {
  const stream = new LocalStream({ video: true }, logger)
  await stream.initialize()
  const manager = new BeautyManager(logger)
  manager.generateBeautyStream(stream)
  const picture = specks()
  const [drawn] = picture.stream.getVideoTracks()
  stream.replaceTrack(drawn!)
  // Starting from 0.5 each, 0 makes the filter idle and 1 wakes it again, so both rounds reach the
  // code that swaps tracks.
  for (const beauty of [0, 1]) {
    manager.setBeautyParam({ beauty, brightness: 0, ruddy: 0 })
    expect(stream.getVideoTrack()).toBe(drawn)
  }
  manager.destroy()
  stream.close()
  picture.stop()
})

test('a treated camera is opened again, when it fails and after the stream was closed', async () => {
  const stream = new LocalStream({ video: true }, logger)
  await stream.initialize()
  const camera = stream.getVideoTrack()!
  const manager = new BeautyManager(logger)
  manager.generateBeautyStream(stream)
  expect(stream.getDevicesInfoInUse().camera.label).toBe(camera.label)
  // Stopping a track fires no ended event, so a failing camera is played by dispatching one.
  camera.dispatchEvent(new Event('ended'))
  await until(() => expect(stream.getVideoTrack()!.label).toBe(camera.label))
  // The reopened camera is unknown to the filter, which therefore drops the old treatment and
  // starts another.
  manager.updateBeautyStream(stream)
  expect(stream.getVideoTrack()!.label).not.toBe(camera.label)
  stream.close()
  await stream.initialize()
  expect(stream.getVideoTrack()!.label).toBe(camera.label)
  stream.close()
})
