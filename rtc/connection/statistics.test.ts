/*
 * Feeds plain arrays to the two readers, which need no more of a report than its `forEach`. The
 * expectations also cover fields missing from the entries, which must keep the zeros of the
 * records.
 */
import { expect, test } from 'vitest'
import { readReceiverStats, readSenderStats } from './statistics'

const layer = (rid: string, bytesSent: number) => ({
  type: 'outbound-rtp',
  timestamp: 7,
  rid,
  bytesSent,
  packetsSent: 3,
  frameWidth: rid === 'h' ? 640 : 160,
})
/**
 * The second pair has no round trip time and must not wipe out the first one's: 0.02 s stays 20
 * ms.
 */
const pairs = [{ type: 'candidate-pair', currentRoundTripTime: 0.02 }, { type: 'candidate-pair' }]

test('two layers are told apart, and the last round trip counts in milliseconds', () => {
  expect(readSenderStats([layer('h', 900), layer('l', 100), ...pairs], 'video')).toMatchObject({
    video: { bytesSent: 900, frameWidth: 640, framesSent: 0, rid: 'h' },
    smallVideo: { bytesSent: 100, frameWidth: 160, rid: 'l' },
    rtt: 20,
    timestamp: 7,
  })
})

test('a picture of which no byte went out keeps its zeros', () => {
  // The entry itself says 3 packets and a width of 640; the zeros show that it was skipped as a
  // whole.
  expect(readSenderStats([layer('h', 0)], 'video').video).toMatchObject({ bytesSent: 0, packetsSent: 0, frameWidth: 0 })
})

test('what arrives is read by its kind', () => {
  const entry = {
    type: 'inbound-rtp',
    timestamp: 7,
    bytesReceived: 5,
    packetsLost: 1,
    audioLevel: 0.4,
    framesDecoded: 9,
  }
  expect(readReceiverStats([entry], 'audio').audio).toMatchObject({ bytesReceived: 5, packetsLost: 1, audioLevel: 0.4 })
  expect(readReceiverStats([entry], 'video').video).toMatchObject({ bytesReceived: 5, framesDecoded: 9, frameWidth: 0 })
})
