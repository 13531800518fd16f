import type { Env } from 'markdown-it'

/** What one answer's text may contain beyond ordinary Markdown. */
export interface TextRules {
  /** Footnote marks as deep reports write them. */
  deepReport?: boolean
  /** Number of the reference source that the text is taken from; its picture tags are shown then. */
  sourceIndex?: string
  /** State of the translation toolbar, as JSON. */
  translation?: string
  /** HTML keeps every harmless tag and attribute instead of the listed ones. */
  anyHtml?: boolean
  /** The text is a file: lines that only tell where links lead aren't shown, and all indented ones are code. */
  isFile?: boolean
  /** An editor has ended the lines of the file. */
  isWrapped?: boolean
  /** Footnote marks tell a number and open nothing. */
  plainMarks?: boolean
  /** Pictures of other hosts than the service's wait for a press. */
  mediaOnPress?: boolean
}

const KEY = 'answerRules'

/** The parser hands its environment to every rule: the answer's own settings travel in it. */
export const environment = (rules: TextRules): Env => ({ [KEY]: rules })

export const rulesOf = (env: Env | undefined): TextRules => (env?.[KEY] as TextRules | undefined) ?? {}
