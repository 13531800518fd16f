/** One sound plays at a time. */
let playing: HTMLMediaElement | undefined

/** The element begins to play: whatever played before pauses. */
export function takeTurn(element: HTMLMediaElement): void {
  if (playing !== element) playing?.pause()
  playing = element
}

export function silence(): void {
  playing?.pause()
  playing = undefined
}
