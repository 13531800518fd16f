import { isLanguage } from './languages'

const DELAY_MS = 500
/** Longer texts are judged by their beginning, and only once. */
const JUDGED = 50

/** The language of a text that is being typed: found out, unless the user has chosen one. */
export class SourceLanguage {
  private code: string | undefined
  private isChosen = false
  private timer: ReturnType<typeof setTimeout> | undefined
  /** Raised by whatever makes a running search void. */
  private turn = 0

  constructor(
    private readonly detect: (text: string) => Promise<string | undefined>,
    private readonly onChange: (code: string | undefined) => void,
  ) {}

  /** Nothing: it is found out again with the next typed character. */
  choose(code: string | undefined): void {
    this.end()
    this.isChosen = code !== undefined
    this.set(code)
  }

  follow(typed: string): void {
    if (this.isChosen) return
    const text = typed.trim()
    const wasFound = this.code !== undefined && text.length > JUDGED
    if (wasFound) return
    this.end()
    if (!text) return this.set(undefined)
    const { turn } = this
    this.timer = setTimeout(() => {
      const take = (code?: string): void => {
        if (turn === this.turn) this.set(code && isLanguage(code) ? code : undefined)
      }
      this.detect(text.slice(0, JUDGED)).then(take, (error: unknown) => {
        console.warn('The language was not recognised', error)
        take()
      })
    }, DELAY_MS)
  }

  end(): void {
    this.turn++
    clearTimeout(this.timer)
  }

  private set(code: string | undefined): void {
    this.code = code
    this.onChange(code)
  }
}
