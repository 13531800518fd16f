/** The switches of this start, and those that the host adds for Chromium. */
class CommandLine {
  /**
   * A value of undefined marks a switch without a value, which becomes "--name" and not "--name=".
   */
  private readonly added = new Map<string, string | undefined>()

  appendSwitch(name: string, value?: string): void {
    this.added.set(name, value)
  }

  appendArgument(value: string): void {
    throw new Error(`The stand-in can't pass the argument "${value}" to Chromium`)
  }

  removeSwitch(name: string): void {
    this.added.delete(name)
  }

  hasSwitch(name: string): boolean {
    // The equals sign keeps "lang" from matching "--language=de".
    return this.added.has(name) || process.argv.some((text) => text === `--${name}` || text.startsWith(`--${name}=`))
  }

  getSwitchValue(name: string): string {
    const prefix = `--${name}=`
    // An added value wins over the command line, where the last of several counts. An added switch
    // without a value falls through to the command line.
    return this.added.get(name) ?? process.argv.findLast((text) => text.startsWith(prefix))?.slice(prefix.length) ?? ''
  }

  /** For Chromium's own command line. */
  get chromiumFlags(): string[] {
    // Holds only the added switches, not those of process.argv.
    return Array.from(this.added, ([name, value]) => (value === undefined ? `--${name}` : `--${name}=${value}`))
  }
}

export const commandLine = new CommandLine()
