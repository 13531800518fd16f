/**
 * One list with several readers in a page. Readers that come at the same time share a request: identical ones of their
 * own would cancel each other.
 */
export class SharedLoad<T> {
  private newest: Promise<T> | undefined
  isRunning = false

  constructor(private readonly load: () => Promise<T>) {}

  /** Joins a load that is under way. */
  read(): Promise<T> {
    return this.isRunning && this.newest ? this.newest : this.reload()
  }

  /** For a reader who knows of a change: a load begun before it doesn't count, and whoever waits for that gets this one. */
  reload(): Promise<T> {
    const own: Promise<T> = this.load().then(
      (value) => (this.newest === own ? value : this.newest!),
      (error: unknown) => {
        if (this.newest === own) throw error
        return this.newest!
      },
    )
    const end = (): void => {
      if (this.newest === own) this.isRunning = false
    }
    this.newest = own
    this.isRunning = true
    own.then(end, end)
    return own
  }
}
