/*
 * Checks how the client describes itself: the channel word in an installer's name, the number for
 * system and processor, and the device identifier. Store, platform and logger are mocked, and
 * commands are replaced by functions that give fixed output, so no system program runs.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { channelWordOf } from './installerChannel'
import { clientTypeOf } from './clientType'
import { readDeviceId } from './deviceId'

/**
 * Vitest moves vi.mock above the imports, so the objects its factories use must be hoisted as
 * well.
 */
const { stored, system } = vi.hoisted(() => ({
  stored: new Map<string, unknown>(),
  system: { isMac: false, isOpenHarmony: false, isWindowsLike: true, platform: { system: 'win32', arch: 'x64' } },
}))
vi.mock('../log/logger')
vi.mock('../platform', () => system)
vi.mock('../store/mainStore', () => ({
  mainStore: {
    getText: (key: string) => stored.get(key),
    set: (key: string, value: unknown) => void stored.set(key, value),
  },
}))

beforeEach(() => stored.clear())

test.each([
  ['ondrel-setup-1.1.1-partner_7.exe', 'partner_7'],
  ['ondrel-setup-partner.exe\n', undefined],
  ['ondrel-setup', undefined],
])('installer %j came through %s', (name, word) => expect(channelWordOf(name)).toBe(word))

// Windows and Linux share 8, while macOS is split by processor.
test.each([
  ['openharmony', 'arm64', 6],
  ['win32', 'arm64', 8],
  ['linux', 'x64', 8],
  ['darwin', 'x64', 9],
  ['darwin', 'arm64', 10],
])('%s on %s is client %i', (name, arch, type) => expect(clientTypeOf({ system: name, arch })).toBe(type))

const fails = (): Promise<string> => Promise.reject(new Error('command not found'))
/**
 * Answers only system_profiler; every other command fails, which forces the way to the serial
 * number.
 */
const serial = (command: string) =>
  command.startsWith('system_profiler') ? Promise.resolve('  Model: x\n  Serial Number (system): C02X\n') : fails()

// The outputs carry stray spaces, doubled carriage returns and empty lines, none of which may end
// up in the identifier.
test.each([
  ['Windows', false, () => Promise.resolve('UUID  \r\r\n4C4C-1  \r\r\n\r\r\n'), '4C4C-1'],
  ['Windows without the program', false, fails, 'before'],
  ['macOS', true, () => Promise.resolve('  |\n    "IOPlatformUUID" = "AB-1"\n'), 'AB-1'],
  ['macOS that tells only its serial number', true, serial, 'C02X'],
  ['macOS that tells nothing', true, fails, expect.stringMatching(/^[0-9a-f-]{36}$/)],
])('the device identifier on %s', async (_system, isMac, run, expected) => {
  // An earlier identifier shows the difference: Windows keeps it when the command fails, while
  // macOS replaces it with a generated one.
  stored.set('biosUuid', 'before')
  // The mocked platform is this same object, so each row switches the system before the call.
  system.isMac = isMac
  await readDeviceId(run)
  expect(stored.get('biosUuid')).toEqual(expected)
})
