const RATE = 8_000

/** A soft tone that rises and falls, as a WAV file: a sound that every browser plays. */
export function writeSound(seconds: number, pitch = 220): Buffer {
  const samples = Math.round(seconds * RATE)
  const file = Buffer.alloc(44 + samples)
  file.write('RIFF', 0)
  file.writeUInt32LE(36 + samples, 4)
  file.write('WAVEfmt ', 8)
  file.writeUInt32LE(16, 16)
  // one channel of plain 8-bit samples
  file.writeUInt16LE(1, 20)
  file.writeUInt16LE(1, 22)
  file.writeUInt32LE(RATE, 24)
  file.writeUInt32LE(RATE, 28)
  file.writeUInt16LE(1, 32)
  file.writeUInt16LE(8, 34)
  file.write('data', 36)
  file.writeUInt32LE(samples, 40)
  for (let index = 0; index < samples; index++) {
    const time = index / RATE
    file[44 + index] =
      128 +
      Math.round(18 * Math.sin(2 * Math.PI * (pitch + 40 * Math.sin(time / 2)) * time) * Math.sin(Math.PI * (time % 1)))
  }
  return file
}
