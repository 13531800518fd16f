/** A writing form's template: {topic} and (text) are filled blanks, 【readers】 and [anything] are empty ones. */

export interface TemplateNode {
  type: 'plainText' | 'blankText' | 'placeholderText' | 'blankSpan'
  dataType?: 'pptTheme' | 'audience' | 'blankSpan'
  placeholder?: string
  children: { text: string; bold?: boolean }[]
}

/**
 * The outer group makes split keep the blanks among the pieces: "甲【乙】丙" gives 甲, 【乙】 and 丙. There
 * is no g flag, so test() carries no position from one call to the next.
 */
const TOKEN = /(\{[^}]*\}|【[^】]*】|\([^)]*\)|\[[^\]]*\])/
/**
 * One object is shared by all results, so it must not be changed in place.
 */
const closing: TemplateNode = { type: 'blankSpan', dataType: 'blankSpan', placeholder: '', children: [{ text: '' }] }

function toNode(piece: string): TemplateNode {
  if (!TOKEN.test(piece)) return { type: 'plainText', children: [{ text: piece }] }
  const text = piece.slice(1, -1)
  const placeholder = `[${text}]`
  const kinds: Record<string, Partial<TemplateNode>> = {
    '(': { children: [{ text, bold: true }] },
    '{': { dataType: 'pptTheme', children: [{ text }] },
    '【': { dataType: 'audience' },
  }
  // The kind's fields come last and replace the empty child. "[" has no entry and keeps it.
  return { type: 'blankText', placeholder, children: [{ text: '' }], ...kinds[piece[0]!] }
}

/**
 * Blanks side by side leave empty strings between them, which the filter removes.
 */
const piecesOf = (template: string): TemplateNode[] => template.split(TOKEN).filter(Boolean).map(toNode)

/** For the writing command editor. */
export function toTemplateNodes(template: string): TemplateNode[] {
  const pieces = piecesOf(template)
  if (pieces.length === 0) return [{ type: 'plainText', children: [{ text: '请输入内容' }] }, closing]
  // Only square brackets in the raw template lead to separate nodes; 【】 alone doesn't.
  if (/\[[^\]]*\]/.test(template)) return [...pieces, closing]
  return [{ type: 'placeholderText', placeholder: template, children: [{ text: '' }] }, closing]
}

/** For the composer: empty blanks show their label. `blank`: where the first one lies. */
export function toQuestion(template: string): { text: string; blank?: [number, number] } {
  let text = ''
  let blank: [number, number] | undefined
  for (const { type, placeholder = '', children } of piecesOf(template)) {
    const start = text.length
    text += children[0]?.text || placeholder
    // Only the first blank is kept: "写给【谁】" shows "写给[谁]" with the range 2 to 5.
    if (type === 'blankText') blank ??= [start, text.length]
  }
  return { text, blank }
}
