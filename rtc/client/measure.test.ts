import { expect, test } from 'vitest'
import { chooseScale } from '../connection/resolution'
import { networkLevel, NOT_MEASURED, rateSince, receivingLoss } from './measure'

test.each([
  ['nothing asked for again', 100, 0, 5, 0],
  ['more asked for again than received', 50, 60, 0, 1],
  ['some lost', 100, 5, 5, 0.095238],
  ['found again', 100, 5, -2, 0.05],
])('loss of a receiver: %s', (_case, packets, repeated, lost, rate) => {
  expect(receivingLoss(NOT_MEASURED, { ...NOT_MEASURED, packets, repeated, lost })).toBe(rate)
})

test('the rate counts 1024 bits to the kbit', () => {
  expect(rateSince(NOT_MEASURED, { ...NOT_MEASURED, bytes: 12_800, timestamp: 2000 })).toBe(50)
})

test.each([
  [-1, -1, 0],
  [0, 0, 1],
  [0.02, 120, 2],
  [0, 500, 4],
  [0.02, 600, 5],
  [0.1, 0, 1],
  [0.15, 0, 2],
  [0.4, 50, 4],
  [1, 0, 5],
])('a loss of %d and %d ms give level %d', (loss, rtt, level) => expect(networkLevel(loss, rtt)).toBe(level))

const samples = (rtt: number, repeatedEach: number) =>
  Array.from({ length: 5 }, (_, index) => ({
    rtt,
    packetsSent: index * 100,
    retransmittedPacketsSent: index * repeatedEach,
  }))

test.each([
  ['a good network', samples(149, 29), 1],
  ['a slow one', samples(150, 0), 2],
  ['a lossy one', samples(20, 30), 2],
])('%s', (_case, measured, scale) => expect(chooseScale(measured)).toBe(scale))
