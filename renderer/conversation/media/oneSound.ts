/** One sound plays at a time, voices that read aloud among them. */
import { eventBus } from '../../shell/eventBus'

let playing: HTMLMediaElement | undefined
let isFollowing = false

/** The element begins to play: whatever played before pauses. */
export function takeTurn(element: HTMLMediaElement): void {
  if (!isFollowing) eventBus.on('stopAudio', silence)
  isFollowing = true
  if (playing === element) playing = undefined // its own turn mustn't pause it
  eventBus.emit('stopAudio')
  playing = element
}

export function silence(): void {
  playing?.pause()
  playing = undefined
}
