class Bits {
  private bytes: number[] = []
  private rest: number[] = []

  add(value: number, count: number) {
    while (count-- > 0) this.rest.push((value >>> count) & 1)
    while (this.rest.length >= 8) this.bytes.push(parseInt(this.rest.splice(0, 8).join(''), 2))
  }

  /** Exponential Golomb codes. */
  numbers(...values: number[]) {
    for (const value of values) this.add(value + 1, 63 - 2 * Math.clz32(value + 1))
  }

  samples(block: ArrayLike<number>) {
    if (this.rest.length > 0) this.add(0, 8 - this.rest.length)
    for (let index = 0; index < block.length; index++) this.bytes.push(block[index]!)
  }

  unit(header: number) {
    this.add(1, 1)
    this.samples([])
    const unit = [header]
    for (const byte of this.bytes) {
      if (byte < 4 && unit.at(-1) === 0 && unit.at(-2) === 0) unit.push(3) // else a unit would seem to begin
      unit.push(byte)
    }
    return Buffer.from(unit)
  }
}

const FORMAT = ['6742c01fda02009640', '68ce3c80'].map((hex) => Buffer.from(hex, 'hex'))

/** H.264 for 32 × 18 blocks of 16 × 16 pixels, nothing compressed: what changed travels as it is, the rest is skipped. */
export class DrawnFilm {
  private before: readonly Uint8Array[] = []
  private since = 0
  private starts = 0

  /**
   * The units of a frame.
   * @param blocks 256 bytes Y, 64 Cb, 64 Cr each; an unchanged block is the same object
   */
  frame(blocks: readonly Uint8Array[], isStart: boolean): Buffer[] {
    const picture = new Bits()
    this.since = isStart ? 0 : (this.since + 1) % 16
    picture.numbers(0, isStart ? 7 : 5, 0)
    picture.add(this.since, 4)
    if (isStart) picture.numbers(this.starts++ % 2)
    picture.add(0, isStart ? 2 : 3)
    picture.numbers(0, 1)
    let skipped = 0
    for (const [place, block] of blocks.entries()) {
      if (!isStart && block === this.before[place]) skipped++
      else {
        picture.numbers(...(isStart ? [25] : [skipped, 30]))
        picture.samples(block)
        skipped = 0
      }
    }
    if (skipped > 0) picture.numbers(skipped)
    this.before = blocks
    return isStart ? [...FORMAT, picture.unit(0x65)] : [picture.unit(0x41)]
  }
}
