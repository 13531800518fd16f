/** Milliseconds without a key after which a word counts as typed. */
const PAUSE = 600

/** Changes a text between the words that the user types or composes: earlier, it would tear them apart. */
export class BetweenWords {
  private composedIn: EventTarget | null = null
  private typedAt = -PAUSE
  private latest: (() => void) | undefined
  private timer: ReturnType<typeof setTimeout> | undefined

  /** Whatever still waits is left out. */
  run(change: () => void): void {
    this.latest = change
    this.runLatest()
  }

  /** Waits no longer. */
  finish(): void {
    const { latest } = this
    this.drop()
    latest?.()
  }

  drop(): void {
    this.latest = undefined
  }

  follow(): () => void {
    const type = ({ key, isComposing }: KeyboardEvent): void => {
      // it may send the text
      if (key === 'Enter' && !isComposing) this.finish()
      this.typedAt = performance.now()
    }
    const begin = ({ target }: CompositionEvent): void => void (this.composedIn = target)
    const end = (): void => {
      this.composedIn = null
      // the browser is still putting the word into the field
      this.timer = setTimeout(() => this.runLatest())
    }
    window.addEventListener('keydown', type, true)
    window.addEventListener('compositionstart', begin)
    window.addEventListener('compositionend', end)
    return () => {
      window.removeEventListener('keydown', type, true)
      window.removeEventListener('compositionstart', begin)
      window.removeEventListener('compositionend', end)
    }
  }

  private runLatest(): void {
    clearTimeout(this.timer)
    // a field that has gone tells no end
    if (this.composedIn && this.composedIn === document.activeElement) return
    const rest = this.typedAt + PAUSE - performance.now()
    if (rest > 0) {
      this.timer = setTimeout(() => this.runLatest(), rest)
      return
    }
    this.finish()
  }
}
