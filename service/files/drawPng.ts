import { crc32, deflateSync } from 'node:zlib'

/** A picture in one colour that runs from light to dark; with `noise` it can't be compressed and comes out large. */
export function drawPng(width: number, height: number, noise = 0, isWarm = false): Buffer {
  const row = 1 + width * 3
  const pixels = Buffer.alloc(row * height)
  let random = 1
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      random = (random * 48_271) % 0x7f_ff_ff_ff
      const light = 150 + Math.round((x / width) * 70) + (random % (noise + 1))
      const at = y * row + 1 + x * 3
      pixels[at] = isWarm ? light : light - 60
      pixels[at + 1] = light - 20
      pixels[at + 2] = isWarm ? light - 60 : light
    }
  }
  const header = Buffer.alloc(13)
  header.writeUInt32BE(width, 0)
  header.writeUInt32BE(height, 4)
  // 8 bits a channel, red green blue
  header.set([8, 2], 8)
  const signature = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a])
  return Buffer.concat([signature, chunk('IHDR', header), chunk('IDAT', deflateSync(pixels)), chunk('IEND')])
}

function chunk(kind: string, data = Buffer.alloc(0)): Buffer {
  const body = Buffer.concat([Buffer.from(kind), data])
  const numbers = Buffer.alloc(8)
  numbers.writeUInt32BE(data.length, 0)
  numbers.writeUInt32BE(crc32(body), 4)
  return Buffer.concat([numbers.subarray(0, 4), body, numbers.subarray(4)])
}
