/** Signs are a mark only where they hug a text and stand apart from Latin words. Everywhere else they stay what they are. */

type Rule = [form: RegExp, html: string]

/**
 * Marks of the other length may stand inside.
 * @param word what must not touch the marks from outside
 * @param first what the text must not begin with
 * @param last behind these, at the end of the text, a word may follow: "**价格：**199"
 */
function emphasis(sign: string, word: string, first: string, last = ''): Rule[] {
  const other = `[^${sign}\\n]`
  const one = `[${sign}]`
  const two = one + one
  const form = (marks: string, inner: string, end = '(?<!\\s)'): RegExp =>
    new RegExp(
      `${marks}(?<![${word}${sign}]${marks})(?![${first}])(${inner})${end}${marks}` +
        `(?![${sign}]|(?<![${last}]${marks})[${word}])`,
      'gu',
    )
  return [
    [form(one + two, `${other}+?`), '<strong><em>$1</em></strong>'],
    [form(one, `(?:${other}|${two}${other}+${two})+?`), '<em>$1</em>'],
    // Chinese answers often leave a blank before the end: "**标题： **"
    [form(two, `(?:${other}|${one}${other}+${one})+?`, '(?<![!-~]\\s)'), '<strong>$1</strong>'],
    [form(one, `${other}+?`), '<em>$1</em>'],
  ]
}

const RULES: Rule[] = [
  ...emphasis('*', '\\w', '\\s', '：:，。；！？'),
  // between Chinese characters stars count, but lines are blanks to fill in: "__年__月"
  ...emphasis('_', '\\p{L}\\p{N}', '\\s，。、；）'),
  [/(?<!~)~~(?!\s)([^~\n]+)(?<!\s)~~(?!~)/g, '<del>$1</del>'],
  [/(?<![\w=])==(?!\s)([^=\n]+)(?<!\s)==(?![\w=])/g, '<mark>$1</mark>'],
]

/** "[^…^]" always; "^…^" unless the second sign begins a power of its own, as in "a^2+b^2", or both are eyes. */
const RAISED = /\[\^([^^<>\n]+)\^\]|\^(\d+)\^(?=[a-z])|\^(?!\s|[_.-]\^)([^^<>\n]+)(?<!\s)\^(?![\w{(\\-])/gi

export const marksToHtml = (text: string): string =>
  RULES.reduce((html, [form, marked]) => html.replace(form, marked), text)
    .replace(RAISED, '<sup data-superscript-notation="true">$1$2$3</sup>')
    // between two of them stands a sign without width, else the cursor couldn't come between
    .replaceAll('</sup><sup', '</sup>\u200B<sup')
