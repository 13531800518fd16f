/*
 * Checks which desktop tools are reported missing, by system, session type and packaging.
 */
import { expect, test } from 'vitest'
import { findMissingTools } from './platform'

// DISPLAY has no say: XDG_SESSION_TYPE "wayland" or a non-empty WAYLAND_DISPLAY is enough to lose
// the floating ball.
test.each([
  ['Windows', 'win32', {}, []],
  ['macOS', 'darwin', {}, []],
  ['OpenHarmony', 'openharmony', {}, ['floatingBall', 'autoStart', 'updates']],
  ['Linux with X11', 'linux', { XDG_SESSION_TYPE: 'x11', DISPLAY: ':0' }, ['updates']],
  ['Linux with Wayland', 'linux', { XDG_SESSION_TYPE: 'wayland', DISPLAY: ':0' }, ['floatingBall', 'updates']],
  ['Wayland that was started by hand', 'linux', { WAYLAND_DISPLAY: 'wayland-0' }, ['floatingBall', 'updates']],
])('%s goes without %4$s', (_name, system, environment, expected) =>
  expect(findMissingTools(system, environment, true)).toEqual(expected),
)

// An empty ONDREL_MISSING splits into one empty name, which is filtered out; autoStart is then
// added, as it is to the empty win32 list.
test.each([{}, { ONDREL_MISSING: '' }])('a run from the source never starts with the system (%o)', (environment) =>
  expect(findMissingTools('win32', environment, false)).toEqual(['autoStart']),
)
