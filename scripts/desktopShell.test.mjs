/*
 * Tests the pure decisions around starting the desktop shell, with machines, ends and file modes
 * given as plain values, so no shell has to be there.
 */
import { expect, test } from 'vitest'
import { hasFailedToStart, isSandboxReady, obstacleToShell, systemSwitches } from './desktopShell.mjs'

test.each([
  ['Windows', { platform: 'win32' }, true],
  ['a Linux desktop', { environment: { WAYLAND_DISPLAY: 'wayland-0' } }, true],
  ['Linux without a screen', {}, false],
  ['root', { isRoot: true, environment: { DISPLAY: ':0' } }, false],
  ['root on macOS', { platform: 'darwin', isRoot: true }, true],
  ['who asks for the stand-in', { platform: 'win32', environment: { DESKTOP_SHELL: 'stand-in' } }, false],
])('%s gets the real shell (%o): %s', (_who, given, expected) => {
  // Each case names just what differs from a Linux machine without a screen.
  const machine = { platform: 'linux', isRoot: false, environment: {}, ...given }
  expect(obstacleToShell(machine) === undefined).toBe(expected)
})

// An end by a signal has the code null. Only unwanted ends within 5000 ms count, so the hour of
// 3,600,000 ms doesn't.
test.each([
  ['an abort for want of a sandbox', { code: null, lasted: 300 }, true],
  ['a missing library', { code: 127, lasted: 20 }, true],
  ['a second start, which only calls the first', { code: 0, lasted: 400 }, false],
  ['Ctrl+C', { code: null, lasted: 2000, isWanted: true }, false],
  ['a crash after an hour', { code: null, lasted: 3_600_000 }, false],
])('%s is a failed start (%o): %s', (_why, end, expected) => expect(hasFailedToStart(end)).toBe(expected))

// The leading 0o100000 marks a regular file and is masked away: 0o104755 leaves 0o4755, but
// 0o100755 lacks the set-user-ID bit.
test.each([
  [0, 0o104755, true],
  [0, 0o100755, false],
  [1000, 0o104755, false],
])('a sandbox program of user %i with mode %o works: %s', (uid, mode, expected) =>
  expect(isSandboxReady({ uid, mode })).toBe(expected),
)

// X11 is forced just where Linux offers both.
test.each([
  ['Wayland that runs X11 programs, too', 'linux', { DISPLAY: ':0', WAYLAND_DISPLAY: 'wayland-0' }, 1],
  ['Wayland alone', 'linux', { WAYLAND_DISPLAY: 'wayland-0' }, 0],
  ['X11', 'linux', { DISPLAY: ':0', XDG_SESSION_TYPE: 'x11' }, 0],
  ['macOS with an X11 server', 'darwin', { DISPLAY: ':0', WAYLAND_DISPLAY: 'wayland-0' }, 0],
])('%s gets %4$i switches', (_which, platform, env, count) =>
  expect(systemSwitches({ platform, env })).toHaveLength(count),
)
