/** One sound plays at a time on all pages, voices that read aloud among them. */
import { eventBus } from '../../shell/eventBus'
import { onPush, tell } from '../../shell/host'

let playing: HTMLMediaElement | undefined

/** The element begins to play: whatever played before pauses. */
export function takeTurn(element: HTMLMediaElement): void {
  if (playing === element) playing = undefined // its own turn mustn't pause it
  eventBus.emit('stopAudio')
  tell('speech:started')
  playing = element
}

export function silence(): void {
  playing?.pause()
  playing = undefined
}

/** Films and recordings of the page take turns, wherever they stand, until the returned function is called. */
export function followSounds(): () => void {
  const takeHeard = ({ target }: Event): void => {
    if (target instanceof HTMLMediaElement && !target.muted) takeTurn(target)
  }
  // these events don't bubble
  document.addEventListener('play', takeHeard, true)
  const ends = [eventBus.on('stopAudio', silence), onPush('speech:stop', () => eventBus.emit('stopAudio'))]
  return () => {
    document.removeEventListener('play', takeHeard, true)
    for (const end of ends) end()
  }
}
