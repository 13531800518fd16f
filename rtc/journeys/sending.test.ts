/*
 * Lets two users in separate pages send to and watch each other through one media server, with the
 * browser's fake devices as camera and microphone. `enter` joins a room and leaves the client as a
 * global of the page; `sendCamera` then publishes and keeps the stream as the global `own`, which
 * later steps change. Each test has its own room. Since effects cross the server, the tests wait
 * for new frames or poll the other side instead of checking once.
 */
import type { Page } from 'playwright'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { untrustedCertificate } from '../../tests/untrustedCertificate'
import { hears, openStage, sees, type Stage } from './stage'

let stage: Stage
beforeAll(async () => {
  // as in service: devices are only followed on secure connections
  stage = await openStage(untrustedCertificate)
})
afterEach(() => stage.closePages())
afterAll(() => stage.close())

async function enter(userId: string, roomId: string) {
  const page = await stage.openPage()
  const place = [stage.server.address, userId, roomId] as const
  await page.evaluate(([server, user, room]) => tools.watchRoom(server, user, room, { mode: 'live' }), place)
  return page
}

async function sendCamera(page: Page) {
  // Without a stream to take over, `initialize` opens the devices itself, so the permission has to
  // be there first.
  await stage.allowDevices()
  await page.evaluate(async () => {
    globalThis.own = tools.TELVO.createStream({ userId: client.userId, audio: true, video: true })
    await own.initialize()
    await client.publish(own)
  })
}

test('two people see and hear each other by camera and microphone', async () => {
  const [anna, ben] = [await enter('anna', 'talk'), await enter('ben', 'talk')]
  await Promise.all([sendCamera(anna), sendCamera(ben)])
  await Promise.all([sees(anna, 'ben'), hears(anna, 'ben'), sees(ben, 'anna'), hears(ben, 'anna')])

  // camera and microphone are pulled out: another camera goes on, and the other microphone is in use
  await anna.evaluate(async () => {
    const { mediaDevices } = navigator
    const all = await mediaDevices.enumerateDevices()
    const { camera, microphone } = own.getDevicesInfoInUse()
    const lost = [camera.deviceId, microphone.deviceId]
    // The fields of a device are getters of its prototype, which a spread would skip; `toJSON`
    // turns them into plain ones. The copy differs from a real camera just in its id.
    const another = { ...all.find(({ kind }) => kind === 'videoinput')!.toJSON(), deviceId: 'another' }
    mediaDevices.enumerateDevices = async () => [...all.filter(({ deviceId }) => !lost.includes(deviceId)), another]
    // Bound, because browsers reject the call when it is detached from `mediaDevices`.
    const capture = mediaDevices.getUserMedia.bind(mediaDevices)
    mediaDevices.getUserMedia = async (constraints) => {
      if (constraints?.audio) throw new DOMException('In use', 'NotReadableError')
      return capture(constraints)
    }
    const heard: string[] = []
    // Listens before the devices vanish. The removal is the last event expected, so the step ends
    // with it.
    const changed = new Promise<void>((resolve) => {
      client.on('auto-switch-device', ({ type }) => heard.push(`${type} switched`))
      client.on('camera-changed', ({ state }) => {
        heard.push(`camera ${state}`)
        if (state === 'REMOVE') resolve()
      })
    })
    for (const track of own.mediaStream!.getTracks()) track.stop()
    // browsers may raise it for each part of a device
    for (let part = 0; part < 2; part++) mediaDevices.dispatchEvent(new Event('devicechange'))
    await changed
    // The list stays in the page and is read after the other side has seen the new camera, so an
    // event that comes late or twice still spoils the comparison.
    Object.assign(globalThis, { heard })
  })
  await sees(ben, 'anna')
  const heard = await anna.evaluate(() => (globalThis as unknown as { heard: string[] }).heard)
  expect(heard).toEqual(['video switched', 'camera ADD', 'camera REMOVE'])

  // who only watches sends nothing
  await ben.evaluate(() => client.switchRole('audience'))
  // Sound and picture are separate streams on the server: two entries for anna, and none left for
  // ben.
  await expect.poll(() => stage.server.streams('talk').map(({ userId }) => userId)).toEqual(['anna', 'anna'])
  expect(await ben.evaluate(() => client.publish(own).catch(({ code }) => code))).toBe(4097)
})

test('who ends a second stream is seen and heard by the first one again', async () => {
  const [anna, ben] = [await enter('anna', 'second'), await enter('ben', 'second')]
  await sendCamera(anna)
  await sees(ben, 'anna')
  await anna.evaluate(async () => {
    const second = tools.TELVO.createStream({ userId: 'anna', audio: true, video: true })
    await second.initialize(tools.drawSample().stream)
    await client.publish(second)
    await client.unpublish(second)
  })
  // Ben saw anna before the second stream, too. Waiting for the removal makes sure that the check
  // below concerns the time after it.
  await expect.poll(() => ben.evaluate(() => events)).toContain('stream-removed')
  await Promise.all([sees(ben, 'anna'), hears(ben, 'anna')])
})

test('a watcher chooses the small picture, and hears of mutes', async () => {
  const [anna, ben] = [await enter('anna', 'layers'), await enter('ben', 'layers')]
  // Comes before the publication, so that the small picture is sent along from the start.
  await anna.evaluate(() => client.enableSmallStream())
  await sendCamera(anna)
  await sees(ben, 'anna')
  await ben.evaluate(() => client.setRemoteVideoStreamType(client.remoteStreams.get('anna')!, 'small'))
  // The width of the frames that really arrive. It is polled because the change takes a while to
  // reach them.
  const width = () => ben.evaluate(async () => (await client.getRemoteVideoStats()).get('anna')?.frameWidth)
  await expect.poll(width).toBe(160)
  // of a picture as small as this one there is no second
  await anna.evaluate(() => {
    // The camera's track is kept as a global, since the stream no longer holds it once it is
    // replaced, and a later step puts it back.
    const camera = own.getVideoTrack()!
    own.replaceTrack(tools.drawSample().stream.getVideoTracks()[0]!)
    Object.assign(globalThis, { camera })
  })
  await sees(ben, 'anna')
  await anna.evaluate(() => own.replaceTrack((globalThis as unknown as { camera: MediaStreamTrack }).camera))
  // without a picture, and with one again
  await anna.evaluate(async () => {
    const track = own.getVideoTrack()!
    await own.removeTrack(track)
    await own.addTrack(track)
  })
  await sees(ben, 'anna')
  await anna.evaluate(() => own.muteVideo())
  // pressed while the server is being asked
  await ben.evaluate(async () => {
    const publishing = tools.sendSample()
    // Gives way to other work until the request for sound is out but not yet settled, then mutes.
    // Done earlier or later, the mute would miss the moment in which it could get lost.
    while (![...client.publications.values()].some(({ isAsked, kind }) => isAsked && kind === 'audio'))
      await new Promise((resolve) => setTimeout(resolve))
    ;[...client.publications.values()][0]!.stream.muteAudio()
    await publishing
  })
  await expect.poll(() => anna.evaluate(() => client.getRemoteMutedState())).toMatchObject([{ audioMuted: true }])
  const muted = () => ben.evaluate(() => client.getRemoteMutedState())
  // The small picture has to be back after the detour over the sample and the removed track, and
  // muting the video must not count as muting the sound.
  await expect.poll(muted).toMatchObject([{ userId: 'anna', hasSmall: true, audioMuted: false, videoMuted: true }])
})
