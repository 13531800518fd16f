/** Changes a text between the words that the user composes: one that changes earlier keeps their single letters. */
export class BetweenWords {
  private composedIn: EventTarget | null = null
  private latest: (() => void) | undefined

  /** Whatever still waits is left out. */
  run(change: () => void): void {
    this.latest = change
    this.runLatest()
  }

  drop(): void {
    this.latest = undefined
  }

  follow(): () => void {
    const begin = ({ target }: CompositionEvent): void => void (this.composedIn = target)
    const end = (): void => {
      this.composedIn = null
      // the browser is still putting the word into the field
      setTimeout(() => this.runLatest())
    }
    window.addEventListener('compositionstart', begin)
    window.addEventListener('compositionend', end)
    return () => {
      window.removeEventListener('compositionstart', begin)
      window.removeEventListener('compositionend', end)
    }
  }

  private runLatest(): void {
    // a field that has gone tells no end
    if (this.composedIn && this.composedIn === document.activeElement) return
    const { latest } = this
    this.drop()
    latest?.()
  }
}
