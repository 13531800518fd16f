/** Finished HTML, out of reach of the rules that still go over the text. Signs for private use stand in its place. */
export class KeptParts {
  private readonly parts: { html: string; isBlock: boolean }[] = []

  keep(html: string, kind?: 'block'): string {
    this.parts.push({ html, isBlock: kind === 'block' })
    return `\uE000${this.parts.length - 1}\uE001`
  }

  /** Icon fonts do use these signs. Kept themselves, they can't be taken for a part. */
  keepOwnSigns(text: string): string {
    return text.replaceAll('\uE000', () => this.keep('&#xE000;'))
  }

  /** The line is a kept block and nothing else. */
  isBlock(line: string): boolean {
    const [, index] = /^\s*\uE000(\d+)\uE001\s*$/.exec(line) ?? []
    return index !== undefined && this.parts[Number(index)]?.isBlock === true
  }

  putBack(text: string): string {
    return text.replace(/\uE000(\d+)\uE001/g, (mark, index) => {
      const part = this.parts[Number(index)]
      return part ? this.putBack(part.html) : mark
    })
  }
}
