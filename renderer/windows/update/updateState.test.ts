/*
 * Plays short series of events through `applyEvent` from the initial state and compares the fields
 * that each case is about.
 */
import { expect, test } from 'vitest'
import { applyEvent, initialState, type UpdateEvent } from './updateState'

const older: UpdateEvent = { kind: 'info', info: { latestVersion: '9.1' } }
const newer: UpdateEvent = { kind: 'info', info: { latestVersion: '9.2' } }
const arrived: UpdateEvent = { kind: 'downloaded', path: '/packages/9.1.exe' }
/**
 * The same version and path as `older` and `arrived` together, so an install that has begun must
 * survive it.
 */
const packed: UpdateEvent = { kind: 'info', info: { latestVersion: '9.1', downloadedPath: '/packages/9.1.exe' } }

test.each<[string, UpdateEvent[], object]>([
  ['a package that is told again stays', [older, arrived, older], { path: '/packages/9.1.exe', progress: 100 }],
  [
    'what is being installed is not offered again when the window is opened anew',
    [older, arrived, { kind: 'install-asked' }, packed],
    { installing: true },
  ],
  ['another version begins anew', [older, arrived, newer], { path: '', progress: 0 }],
  ['a download that failed can be asked for again', [older, { kind: 'download-failed' }], { needsPackage: true }],
])('%s', (_what, events, expected) => {
  // `toMatchObject` ignores fields that a case doesn't name. `reduce` also passes an index and the
  // array, which `applyEvent` doesn't take.
  expect(events.reduce(applyEvent, initialState)).toMatchObject(expected)
})
