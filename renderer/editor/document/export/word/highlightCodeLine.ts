/**
 * Cuts one line of code into pieces by regular expressions, without knowing the lines around it.
 * The indent is split off, then a comment at the start, after which the function calls itself for
 * the rest; what remains is matched piece by piece, and kindOfWord decides about words. The texts
 * of the pieces joined together give the line again.
 */
export type CodePart = { text: string; kind: 'text' | 'comment' | 'string' | 'number' | 'keyword' | 'function' }

const words = (text: string): Set<string> => new Set(text.split(/\s+/))

const JAVASCRIPT =
  words(`function const let var if else for while return import export class extends async await try catch
  throw new typeof instanceof void delete in of break continue switch case default do with`)

/**
 * A Map rather than an object: a language called "toString" finds nothing instead of an inherited
 * method.
 */
const CODE_KEYWORDS = new Map([
  [
    'typescript',
    words(`interface type enum namespace module declare abstract implements public private protected static
    readonly as is keyof infer never unknown any`),
  ],
  [
    'python',
    words(`def import from as class self True False None if elif else for while break continue pass try except
    finally raise with lambda yield`),
  ],
  [
    'java',
    words(`public private protected static final void int long double float boolean char byte short String class
    interface extends implements new this super return`),
  ],
  [
    'sql',
    words(`SELECT FROM WHERE INSERT UPDATE DELETE JOIN ON LEFT RIGHT INNER OUTER GROUP BY ORDER HAVING CREATE ALTER
    DROP TABLE INDEX VIEW AS AND OR`),
  ],
])

const TYPES =
  words(`string number boolean object null undefined int float double long char byte short String Boolean Number
  Object Array Date`)

/**
 * Matches only at the start of what it is given, so a # behind code begins no comment.
 */
const COMMENT = /^(?:\/\/.*|#.*|\/\*.*?\*\/|<!--.*?-->|\*.*)/
/**
 * The last alternative takes any single character, so the sticky matching can't stop before the
 * end of the line.
 */
const PIECE =
  /(?<string>(["'`])(?:\\.|(?!\2)[^\\])*\2|\/(?:\\.|[^/\\])+\/[gimuy]*)|(?<number>0x[\da-f]+|0b[01]+|0o[0-7]+|\d+(?:\.\d+)?(?:e[+-]?\d+)?)|(?<word>[a-z_$][\w$]*)|[^]/giy

/** One line of code in the pieces that are coloured alike. */
export function highlightCodeLine(line: string, language = ''): CodePart[] {
  const indent = /^\s*/.exec(line)![0]
  const rest = line.slice(indent.length)
  const [comment] = COMMENT.exec(rest) ?? []
  const parts: CodePart[] = indent ? [{ text: indent, kind: 'text' }] : []
  if (comment) {
    const after = rest.slice(comment.length)
    return [...parts, { text: comment, kind: 'comment' }, ...(after ? highlightCodeLine(after, language) : [])]
  }
  for (const { 0: text, index, groups } of rest.matchAll(PIECE)) {
    const kind = groups?.string
      ? 'string'
      : groups?.number
        ? 'number'
        : groups?.word
          ? kindOfWord(text, rest[index + text.length], language)
          : 'text'
    // Neighbours of one kind are merged, or each space and bracket would be a piece of its own.
    const last = parts.at(-1)
    if (last?.kind === kind) last.text += text
    else parts.push({ text, kind })
  }
  return parts
}

function kindOfWord(word: string, next: string | undefined, language: string): CodePart['kind'] {
  // Keywords are looked up before types: int is a keyword in java but has the colour of numbers in
  // python.
  if (CODE_KEYWORDS.get(language)?.has(word) || JAVASCRIPT.has(word)) return 'keyword'
  if (TYPES.has(word)) return 'number'
  return next === '(' ? 'function' : 'text'
}
