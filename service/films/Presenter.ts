/*
 * Plays a drawn speaker into a media room as live video and sound. One timer compares the time
 * since construction with what has been sent, then sends the pictures and sound packets that are
 * due. Speaking only stores sentences and a start time; from these each picture finds its portrait
 * and mouth, and the timer finds when to leave. Video and audio share the sending method but count
 * their packets separately.
 */
import { RtpHeader, RtpPacket } from 'werift'
import { DrawnFilm } from './DrawnFilm'
import type { Member, MediaRoom, Notify } from '../media/MediaRoom'
import { PCMU, Source } from '../media/relay'

/** How long a character takes to say. */
const CHARACTER_MS = 200
const FRAME_MS = 1_000 / 15
const SOUND_MS = 20
const SOUND_RATE = 8_000
/**
 * Bytes of a unit in one packet, so that with its headers it stays under the usual Ethernet limit
 * of 1500.
 */
const LARGEST_UNIT = 1_150
/** Nobody came to listen. */
const PATIENCE = 60_000
/** While a character is said. */
const MOUTHS = [1, 3, 2, 0]

/** The blocks of a drawing with each mouth; unchanged ones are the same objects. */
type Portrait = readonly (readonly Uint8Array[])[]

interface Sentence {
  /**
   * In characters, possibly a fraction, not in milliseconds.
   */
  length: number
  portrait: Portrait
}

/** A drawn person who enters a room, speaks, and leaves it again; or leaves when nobody watches any more. */
export class Presenter {
  private readonly film = new DrawnFilm()
  private readonly video = new Source()
  private readonly audio = new Source(PCMU)
  private readonly member: Member
  private readonly clock: NodeJS.Timeout
  private readonly since = performance.now()
  private readonly counts = { audio: 0, video: 0 }
  /**
   * The number of the next frame that is due, which is not how many were sent, since late frames
   * are dropped.
   */
  private frames = 0
  private sounds = 0
  /**
   * True at first, because a later frame only skips blocks that the receiver already has.
   */
  private isStartWanted = true
  private speech: { sentences: Sentence[]; from: number } | undefined
  private readonly patience: NodeJS.Timeout

  constructor(
    private readonly room: MediaRoom,
    private readonly portrait: Portrait,
    /** Hertz of the voice. */
    private readonly pitch: number,
    private readonly onLeave: () => void,
  ) {
    const permission = { publish: { audio: true, video: true }, subscribe: false, control: false }
    const notify: Notify = (method, params) => {
      if (method === 'participant' && 'type' in params && params.type === 'leave') this.leave()
    }
    this.member = room.login({ userId: 'presenter', previousRoomId: '', permission }, notify).member
    this.video.askKeyFrame = () => {
      this.isStartWanted = true
    }
    this.member.show({ audio: this.audio, video: this.video })
    this.clock = setInterval(() => this.go(), SOUND_MS)
    this.patience = setTimeout(() => this.leave(), PATIENCE)
  }

  /**
   * From here the length of the speech, not the patience timer, decides when the presenter leaves.
   */
  speak(sentences: Sentence[]) {
    clearTimeout(this.patience)
    this.speech = { sentences, from: performance.now() }
  }

  leave = () => {
    // The clock stops first, so no later tick sends for a member who has left.
    clearInterval(this.clock)
    clearTimeout(this.patience)
    this.room.leave(this.member)
    this.onLeave()
  }

  /** Sends what is due: the timer may be late. */
  private go() {
    const passed = performance.now() - this.since
    if (this.frames * FRAME_MS <= passed) {
      // Missed pictures are dropped: if frame 1 is due and 210 ms have passed, one picture goes
      // out and frame 4 is next.
      this.frames = Math.floor(passed / FRAME_MS) + 1
      this.sendPicture(passed)
    }
    // Sound makes up for every missed packet instead: at 50 ms with packet 1 due, packets 1 and 2
    // both go out.
    for (; this.sounds * SOUND_MS <= passed; this.sounds++) this.sendSound()
    // Without a speech the start is Infinity, so the check below cannot end the visit.
    const { sentences = [], from = Infinity } = this.speech ?? {}
    const length = sentences.reduce((sum, sentence) => sum + sentence.length, 0)
    if (performance.now() - from > length * CHARACTER_MS) this.leave()
  }

  private sendPicture(passed: number) {
    const { portrait, mouth } = this.look()
    const units = this.film.frame(portrait[mouth] ?? [], this.isStartWanted)
    this.isStartWanted = false
    const payloads = units.flatMap(intoPieces)
    // Video timestamps run at 90 kHz, hence 90 per millisecond. All pieces of a picture share one
    // timestamp, and the marker on the last tells the receiver that the picture is complete.
    for (const [index, payload] of payloads.entries())
      this.send('video', payload, passed * 90, index === payloads.length - 1)
  }

  private look(): { portrait: Portrait; mouth: number } {
    const { sentences = [], from = 0 } = this.speech ?? {}
    // Counted in characters. At 2.6 with sentences of 2 and 5 characters, the first is used up and
    // 0.6 remains in the second; 0.6 of four steps is step 2, which shows mouth 2.
    let said = (performance.now() - from) / CHARACTER_MS
    for (const { length, portrait } of sentences) {
      if (said < length) return { portrait, mouth: MOUTHS[Math.floor((said % 1) * MOUTHS.length)] ?? 0 }
      said -= length
    }
    return { portrait: sentences.at(-1)?.portrait ?? this.portrait, mouth: 0 }
  }

  private sendSound() {
    const count = (SOUND_RATE * SOUND_MS) / 1_000
    const sound = Buffer.alloc(count)
    for (let index = 0; index < count; index++) {
      // Time runs on from packet to packet, so the wave has no jump where two packets meet.
      const time = (this.sounds * count + index) / SOUND_RATE
      const loudness = this.speech ? Math.sin((Math.PI * time * 1_000) / CHARACTER_MS) ** 2 : 0
      sound[index] = muLaw(5_000 * loudness * Math.sin(2 * Math.PI * this.pitch * time))
    }
    this.send('audio', sound, this.sounds * count, this.sounds === 0)
  }

  private send(kind: 'audio' | 'video', payload: Buffer, timestamp: number, marker: boolean) {
    const sequenceNumber = this.counts[kind]++ % 65_536
    // The shift keeps the timestamp an unsigned 32-bit number that wraps round.
    const header = new RtpHeader({ ssrc: 1, sequenceNumber, timestamp: Math.round(timestamp) >>> 0, marker })
    this[kind].take(new RtpPacket(header, payload))
  }
}

/** Large units travel in fragments (FU-A of RFC 6184). */
function intoPieces(unit: Buffer): Buffer[] {
  if (unit.length <= LARGEST_UNIT) return [unit]
  const [header = 0] = unit
  const pieces: Buffer[] = []
  // Starts at 1 because the header byte is not repeated: its bits travel in the two bytes before
  // each piece. A unit of 2500 bytes gives pieces of 1150, 1150 and 199 bytes.
  for (let start = 1; start < unit.length; start += LARGEST_UNIT) {
    const first = start === 1 ? 0x80 : 0
    const last = start + LARGEST_UNIT >= unit.length ? 0x40 : 0
    const about = Buffer.from([(header & 0xe0) | 28, first | last | (header & 0x1f)])
    pieces.push(Buffer.concat([about, unit.subarray(start, start + LARGEST_UNIT)]))
  }
  return pieces
}

/** G.711: the exponent of a sample and four more bits. */
function muLaw(sample: number): number {
  // Adding 132 keeps the exponent from going below 0, and the cap keeps it at 7 or less. A sample
  // of 0 gives size 132, exponent 0 and, after the inversion, byte 255.
  const size = Math.min(Math.abs(Math.round(sample)), 32_635) + 132
  const exponent = 24 - Math.clz32(size)
  return ~((sample < 0 ? 128 : 0) | (exponent << 4) | ((size >> (exponent + 3)) & 15)) & 255
}
