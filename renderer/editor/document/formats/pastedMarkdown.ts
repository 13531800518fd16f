import { codeBeforeClosing, type Fence, openingFence } from './fences'
import { beginsTable } from './tables'

/** Each is written on purpose, and by people who mean Markdown. */
const CERTAIN = [
  /^#{2,6}[ \t]+\S/m,
  // one sign alone begins a comment, too, and there something follows at once
  /^#[ \t]+\S.*(?:(?![^])|\n[ \t]*(?:\n|[-*+>#|<]|\d+\.[ \t]))/m,
  /(?<![\w*])\*\*(?![\s*])[^*\n]+(?<!\s)\*\*(?![\w*])/,
  /!?\[[^[\]\n]*\]\(https?:[^()\n]+[()]/,
  /^[ \t]*[-*+][ \t]+\S.*\n(?:[ \t]*\n)?[ \t]*[-*+][ \t]+\S/m,
  /^[ \t]*\d+\.[ \t]+\S.*\n(?:.+\n)*?(?:[ \t]*\n)?[ \t]*\d+\.[ \t]+\S/m,
]
/** Two of them make it certain. */
const LIKELY = [
  /(?<![\w*])\*(?![\s*])[^*\n]+(?<!\s)\*(?![\w*])/,
  /~~(?!\s)[^~\n]+(?<!\s)~~/,
  /(?<![=\w])==(?![\s=])[^=\n]+(?<!\s)==(?![=\w])/,
  /`[^`\n]+`/,
  /^#[ \t]+\S/m,
  /^>[ \t]+\S/m,
  /^[ \t]*[-*+][ \t]+\S/m,
  /^[ \t]*\d+\.[ \t]+\S/m,
]

/** Lines that programs read: code, settings, paths, commands. */
const CODE = [
  /[{};\\]$|^[}\])]/,
  /^(?:\/\/|\/\*|\*\/|--[ \t]|#!|#\w|<[?!]|@\w|\$[ \t]|\[[\w.:-]+\]$)/,
  /^(?:-[ \t]+[\w.-]+=|[\w.$-]+(?:\[.*\])?[ \t]*[-+*/|:]?=)(?!=)/,
  /^(?:-[ \t]+)?["']?[a-z_][\w.-]*["']?:(?:[ \t]|$)/,
  /^(?:export|const|let|var|def|class|function|import|from|return|public|private|static|async|await|sudo|npm|pip|git|cd)[ \t]+[\w"'{*./$@-]+(?:$|[ \t]*[(={:]|[ \t]+(?:import|from|=|--?\w|\w+$))/,
  /^(?:if|elif|else|for|while|with|try|except|switch)\b.*:$/,
  /^[\w.]+\(.*\)$/,
  // a path or a pattern, and nothing else
  /^!?(?!https?:|\*{3}$)[\w.~-]*[/\\*][\w./\\*~:-]*$|^[A-Za-z]:\\/,
  // a name and its value, but no point
  /^(?!(?:-|\d+\.)[ \t])[\w.-]+[ \t]+(?=\S*[\d/:])[!-~]+$/,
]

/** Most of their lines look like code. Without a limit, thousands of open ones would take seconds. */
const FORMULA = /\$\$[^]*?\$\$|\\\[[^]{0,5000}?\\\]|\$(?!\s)[^$\n]+(?<!\s)\$(?!\w)/g

function withoutFences(lines: readonly string[]): { rest: string[]; hasFence: boolean } {
  const rest: string[] = []
  let fence: Fence | undefined
  let hasFence = false
  for (const line of lines)
    if (!fence) {
      fence = openingFence(line)
      if (!fence) rest.push(line)
    } else if (codeBeforeClosing(line, fence) !== undefined) {
      hasFence = true
      fence = undefined
    }
  return { rest, hasFence }
}

/** Whether a pasted text was certainly written as Markdown. Code and plain words stay as they are. */
export function looksLikeMarkdown(text: string): boolean {
  const { rest, hasFence } = withoutFences(text.split('\n'))
  const words = rest.join('\n')
  const lines = words
    .replace(FORMULA, '')
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean)
  const code = lines.filter((line) => CODE.some((form) => form.test(line)))
  // a long answer may have a line of code without its fence
  if (code.length > lines.length / 10) return false
  if (hasFence || rest.some((line, at) => beginsTable(line, rest[at + 1]))) return true
  return CERTAIN.some((form) => form.test(words)) || LIKELY.filter((form) => form.test(words)).length > 1
}

/** Without the blank lines around it. Inside, everything stays as it was seen. */
export const normalizePastedMarkdown = (text: string): string =>
  text
    .replace(/\r\n?/g, '\n')
    .replace(/^(?:[ \t]*\n)+/, '')
    .trimEnd()
