import type { MarkdownIt } from 'markdown-it'

/** From the first class of characters on: "\d{4}-\d*". Marks around the whole of it count. */
const SEARCH_PATTERN = /\\[bdswBDSW](?![a-z])(?:(?!\*\*|`|\]\(|<\/?\w+>)[!-~])*/iy
/** Behind the letter of a drive, and from the two signs of a computer in the network on. */
const FOLDERS = /(?:(?<=(?:^|[^a-z])[a-z]:)|(?<![!-~])\\\\[\w.-]+)(?:\\(?:(?!\*\*)[^\\/:"<>|\s`，。；、）)])+)+/iy

/** What begins with the backslash at this place and keeps its signs. */
export function plainWordAt(text: string, at: number): string | undefined {
  for (const pattern of [FOLDERS, SEARCH_PATTERN]) {
    pattern.lastIndex = at
    const [word] = pattern.exec(text) ?? []
    if (word) return word
  }
  return undefined
}

/** Search patterns and the names of folders keep their signs, such as a backslash before a point. */
export function plainWords(markdown: MarkdownIt): void {
  markdown.inline.ruler.before('math_inline', 'plain_words', (state, silent) => {
    const word = state.src[state.pos] === '\\' ? plainWordAt(state.src, state.pos) : undefined
    if (!word || state.pos + word.length > state.posMax) return false
    if (!silent) state.pending += word
    state.pos += word.length
    return true
  })
}
