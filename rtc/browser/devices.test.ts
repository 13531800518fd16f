/*
 * Checks the device lists against a stubbed navigator, which is restored after each test: which
 * devices they hold, how hidden names are filled in, and what happens without media devices.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { Logger } from '../log/Logger'
import { getCameras, getDevices, getMicrophones, getSpeakers } from './devices'

const logger = { onError: vi.fn() } as unknown as Logger
const device = (kind: string, deviceId: string, label = '', groupId = '') => ({ kind, deviceId, label, groupId })

afterEach(() => vi.unstubAllGlobals())

test('lists what is there, with names for the nameless', async () => {
  const devices = [
    device('audioinput', 'communications'),
    device('audioinput', 'a'),
    device('audioinput', 'b'),
    device('videoinput', 'c', 'Front', 'g'),
    device('audiooutput', 'communications'),
  ]
  vi.stubGlobal('navigator', { mediaDevices: { enumerateDevices: () => Promise.resolve(devices) } })
  const labels = async (list: typeof getDevices) => (await list(logger)).map(({ label }) => label)
  // Positions count within the filtered list, named devices included: Front takes 2, so the
  // speaker gets 3. The communications entry is dropped only among the inputs.
  expect(await labels(getDevices)).toEqual(['audioinput_0', 'audioinput_1', 'Front', 'audiooutput_3'])
  expect(await labels(getMicrophones)).toEqual(['microphone_0', 'microphone_1'])
  expect(await labels(getSpeakers)).toEqual(['speaker_0'])
  expect(await getCameras(logger)).toEqual([{ kind: 'videoinput', deviceId: 'c', label: 'Front', groupId: 'g' }])
})

test('throws at once on pages without media devices', () => {
  vi.stubGlobal('navigator', {})
  // The error comes before any promise exists, so the call is wrapped in a function instead of
  // awaiting a rejection.
  expect(() => getMicrophones(logger)).toThrow(
    expect.objectContaining({ code: 259, message: 'navigator.mediaDevices is undefined' }),
  )
})
