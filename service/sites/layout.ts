/**
 * Builds the HTML that the service's small pages share: `page` puts a piece of HTML into a whole
 * document with one style sheet, and `prose` turns plain text into headings and paragraphs for it.
 * Both send text through `escapeHtml`, which looks its replacements up in the table here. `page`
 * escapes its title but inserts `content` as it stands, so a caller must escape whatever text it
 * puts there; what `prose` returns is already escaped and must not be escaped again.
 */
const ESCAPES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' }

/**
 * The pattern and the table must name the same characters: one that is only in the pattern would
 * come through the `??` unchanged. Everything is replaced in a single pass, so the `&` of a new
 * `&lt;` isn't escaped a second time.
 */
export const escapeHtml = (text: string) => text.replace(/[&<>"']/g, (character) => ESCAPES[character] ?? character)

const STYLE = `
:root { color-scheme: light dark; --ink: #1f2329; --soft: #646a73; --line: #e5e6eb; --page: #f7f8fa; --card: #fff; --accent: #2f5fe0 }
@media (prefers-color-scheme: dark) {
  :root { --ink: #e8eaed; --soft: #9aa0a8; --line: #3a3d44; --page: #191a1d; --card: #232529; --accent: #8fb0ff }
}
* { box-sizing: border-box }
body { margin: 0; color: var(--ink); background: var(--page); font: 16px/1.8 system-ui, "Microsoft YaHei", "Noto Sans CJK SC", sans-serif }
nav { display: flex; gap: 8px; align-items: center; padding: 14px 24px; border-bottom: 1px solid var(--line); background: var(--card); font-weight: 600 }
nav i { width: 14px; height: 14px; border-radius: 4px; background: linear-gradient(135deg, #5b8def, #8fd3f4) }
main { max-width: 760px; margin: 32px auto; padding: 32px 40px; border: 1px solid var(--line); border-radius: 16px; background: var(--card) }
h1 { margin: 0 0 8px; font-size: 26px; line-height: 1.4 }
h2 { margin: 32px 0 8px; font-size: 18px }
p, li { overflow-wrap: anywhere }
a { color: var(--accent) }
table { border-collapse: collapse; width: 100% }
th, td { padding: 6px 12px; border: 1px solid var(--line); text-align: left }
.soft { color: var(--soft); font-size: 14px }
.question { margin: 28px 0 8px; padding: 10px 16px; border-radius: 12px; background: var(--page); font-weight: 600 }
.answer { white-space: pre-wrap }
@media (max-width: 800px) { main { max-width: none; margin: 0; border: 0; border-radius: 0; padding: 24px } }`

/** A whole page around a piece of HTML. */
export function page(title: string, content: string): string {
  return `<!doctype html>
<html lang="zh-CN"><head><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${escapeHtml(title)}</title><link rel="icon" href="data:,"><style>${STYLE}</style></head>
<body><nav><i></i>BranticOndrel</nav><main><h1>${escapeHtml(title)}</h1>${content}</main></body></html>`
}

/** Headings ("# ") and paragraphs, a line each. */
export function prose(text: string): string {
  // Empty lines are dropped, so blank lines in a text leave no empty paragraphs, and an empty text
  // gives an empty string.
  const lines = text.split('\n').filter(Boolean)
  // The two characters of the mark are cut off before escaping: "# A<B" becomes `<h2>A&lt;B</h2>`.
  return lines
    .map((line) => (line.startsWith('# ') ? `<h2>${escapeHtml(line.slice(2))}</h2>` : `<p>${escapeHtml(line)}</p>`))
    .join('\n')
}
