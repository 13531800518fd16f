import { expect, test } from 'vitest'
import type { DeviceEntry } from '../types/media'
import { chooseSwitches } from './deviceChanges'

const device = (kind: MediaDeviceKind, deviceId: string): DeviceEntry => ({ kind, deviceId, label: deviceId })
const [mic, mic2, standard] = ['m1', 'm2', 'default'].map((id) => device('audioinput', id)) as [
  DeviceEntry,
  DeviceEntry,
  DeviceEntry,
]
const [cam, cam2] = ['c1', 'c2'].map((id) => device('videoinput', id)) as [DeviceEntry, DeviceEntry]

test.each([
  [
    'the first devices',
    [],
    [mic, standard, cam],
    [
      { kind: 'audio', deviceId: 'default' },
      { kind: 'video', deviceId: 'c1' },
    ],
  ],
  ['a second microphone', [mic, cam], [mic, mic2, cam], []],
  ['the camera in use pulled out', [mic, cam, cam2], [mic, cam2], [{ kind: 'video' }]],
  ['another camera pulled out', [mic, cam, cam2], [mic, cam], []],
  ['names that were hidden until now', [device('audioinput', ''), device('videoinput', '')], [mic, cam], []],
  ['the camera in use pulled out before there were names', [device('videoinput', '')], [cam2], [{ kind: 'video' }]],
  ['the only camera pulled out', [mic, cam], [mic], []],
])('%s', (_case, before, now, switches) => {
  const stream = { has: { audio: true, video: true }, inUse: { audio: 'm1', video: 'c1' } }
  expect(chooseSwitches(before, now, stream)).toEqual(switches)
})
