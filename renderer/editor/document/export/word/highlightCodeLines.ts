import { colourCode } from '../../extensions/codeColours'

export type CodePart = { text: string; kind: 'text' | 'comment' | 'string' | 'number' | 'keyword' | 'function' }

/** A Word file has fewer colours than the highlighter has names. */
const KINDS: Record<string, CodePart['kind']> = {
  'hljs-comment': 'comment',
  'hljs-string': 'string',
  'hljs-regexp': 'string',
  'hljs-number': 'number',
  'hljs-type': 'number',
  'hljs-keyword': 'keyword',
  'hljs-literal': 'keyword',
  'hljs-name': 'keyword',
  'hljs-title': 'function',
  'hljs-built_in': 'function',
}

/** Each line of the code in the parts that are coloured alike. */
export function highlightCodeLines(code: string, language: string): CodePart[][] {
  const lines: CodePart[][] = [[]]
  for (const piece of colourCode(code, language)) {
    const kind = piece.names.map((name) => KINDS[name]).findLast(Boolean) ?? 'text'
    for (const [index, text] of piece.text.split('\n').entries()) {
      if (index > 0) lines.push([])
      if (text) lines.at(-1)!.push({ text, kind })
    }
  }
  return lines
}
