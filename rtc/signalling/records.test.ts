/*
 * Checks which notices come out of room snapshots and single notifications. Most cases begin with
 * records that have already taken in the same first snapshot, and the notices are shortened to
 * strings so that their content and order can be compared at once.
 */
import { expect, test } from 'vitest'
import type { WireStream } from '../types/protocol'
import { emptyRecords, type Notice, takeNotification, takeSnapshot } from './records'

const person = (userId: string) => ({ userId, previousRoomId: '' })
const stream = (userId: string, streamId: string, muted = false): WireStream => ({
  userId,
  streamId,
  type: 'forward',
  info: { audio: { source: 'mic', muted, floor: true } },
})
/**
 * Holds two streams that must not be told: 'mine' belongs to the local user, and the owner of
 * 'lost' isn't among the participants.
 */
const first = {
  participants: [person('me'), person('anna'), person('ben')],
  streams: [stream('me', 'mine'), stream('nobody', 'lost'), stream('anna', 'a1'), stream('ben', 'b1')],
}

const brief = (notices: Notice[]) =>
  notices.map((notice) => {
    if (notice.type === 'join') return `join ${notice.participant.userId}`
    if (notice.type === 'add') return `add ${notice.stream.streamId}`
    if (notice.type === 'leave') return `leave ${notice.userId}`
    if (notice.type === 'drop') return `drop ${notice.cause}`
    return `${notice.type} ${notice.streamId}`
  })

/**
 * Builds new records for each case, since taking in a snapshot or a notification changes them.
 */
function inRoom() {
  const records = emptyRecords('me')
  const { gone, come } = takeSnapshot(records, first)
  return { records, told: brief([...gone, ...come]) }
}

test('the first snapshot tells everybody but the local user, people before streams', () => {
  expect(inRoom().told).toEqual(['join anna', 'join ben', 'add a1', 'add b1'])
})

test.each([
  ['nothing new', first, [], []],
  ['someone left', { participants: [person('anna')], streams: [stream('anna', 'a1')] }, ['leave ben'], []],
  ['a stream ended', { ...first, streams: [stream('anna', 'a1')] }, ['remove b1'], []],
  ['a mute meanwhile', { ...first, streams: [stream('anna', 'a1', true), stream('ben', 'b1')] }, [], ['update a1']],
  [
    'one stream in the place of another',
    { ...first, streams: [stream('anna', 'a2'), stream('ben', 'b1')] },
    ['remove a1'],
    ['add a2'],
  ],
])('the snapshot after a loss: %s', (_case, room, gone, come) => {
  // Ben's departure is told by 'leave ben' alone, without 'remove b1', because his streams go with
  // him. A replaced stream shows up on both sides: a1 in gone, a2 in come.
  const told = takeSnapshot(inRoom().records, room)
  expect([brief(told.gone), brief(told.come)]).toEqual([gone, come])
})

/**
 * Only the right to send audio varies. Subscribing stays allowed in both cases, which shows that
 * it doesn't count for being present.
 */
const rights = (may: boolean) => ({ publish: { audio: may, video: false }, subscribe: true, control: false })

test.each<[string, string, unknown, string[]]>([
  ['a new member', 'participant', { type: 'join', ...person('cleo') }, ['join cleo']],
  ['a member that is known', 'participant', { type: 'join', ...person('ben') }, []],
  ['a stream that is known', 'stream', { type: 'add', userId: 'anna', streamId: 'a1', data: { type: '' } }, []],
  ['a new stream', 'stream', { type: 'add', userId: 'anna', streamId: 'a2', data: { type: '' } }, ['add a2']],
  ['the end of an unknown stream', 'stream', { type: 'remove', userId: 'anna', streamId: 'x' }, []],
  ['no more right to send', 'permission', { userId: 'anna', ...rights(false) }, ['leave anna']],
  ['a new right to send', 'permission', { userId: 'cleo', ...rights(true) }, ['join cleo']],
  ["the local user's own rights", 'permission', { userId: 'me', ...rights(true) }, []],
  ['thrown out', 'drop', { cause: 'repeatlogin' }, ['drop 2']],
  ['thrown out for a new cause', 'drop', { cause: 'tired' }, ['drop 0']],
  ['an unknown method', 'weather', { type: 'rain' }, []],
])('%s', (_case, method, params, told) => {
  // The number after "drop" is the DropCause: 'repeatlogin' gives 2, and 'tired', which isn't in
  // the list, gives 0.
  expect(brief(takeNotification(inRoom().records, method, params))).toEqual(told)
})
