/*
 * Tries both speech sockets on a running service: text must come back as sound of the right
 * length, and sound as text that grows.
 */
import { once } from 'node:events'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { WebSocket } from 'ws'
import { startService, type TestClient } from '../testClient'

let client: TestClient
beforeAll(async () => void (client = await startService()))
afterAll(() => client.stop())

async function open(path: string) {
  const socket = new WebSocket(`${client.origin.replace('http', 'ws')}/${path}`)
  const received: (string | number)[] = []
  // Sound is noted by its length in bytes, messages as text.
  socket.on('message', (data: Buffer, isBinary) => received.push(isBinary ? data.length : data.toString()))
  await once(socket, 'open')
  return { socket, received }
}

test('speaks as long as the text takes, and understands word by word', async () => {
  const voice = await open('speech/synthesis?vcn=soft&speed=2')
  voice.socket.send('{"text":"今天天气怎么样"}')
  voice.socket.send('{"end":true}')
  // Seven characters of 60 ms at double speed last 0.21 s. Two bytes a sample cancel out the
  // halving, which leaves 6,720 bytes.
  await expect.poll(() => voice.received).toEqual([7 * 0.06 * 16_000, '{"done":true}'])

  const ear = await open('speech/recognition')
  // Twelve pieces are 38,400 bytes, or 1.2 s: the first word is complete after the fifth piece,
  // the second after the tenth.
  for (let piece = 0; piece < 12; piece++) ear.socket.send(Buffer.alloc(3_200))
  ear.socket.send('{"end":true}')
  const texts = ['{"text":"今天"}', '{"text":"今天天气"}', '{"text":"今天天气","final":true}']
  await expect.poll(() => ear.received).toEqual(texts)
  for (const { socket } of [voice, ear]) socket.close()
})
