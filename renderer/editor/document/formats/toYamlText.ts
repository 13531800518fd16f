/** Writes records, lists, texts and numbers as the head of a Markdown file shows them. An absent value is an error. */
export function toYamlText(value: unknown, level = 0): string {
  const indent = '  '.repeat(level)
  if (value === null) return `${indent}null`
  if (typeof value === 'string') return `${indent}"${value.replaceAll('"', '\\"')}"`
  if (typeof value === 'number' || typeof value === 'boolean') return `${indent}${value}`
  if (typeof value !== 'object') throw new Error(`No YAML for ${typeof value}`)
  const entries: [string, unknown][] = Array.isArray(value)
    ? value.map((one): [string, unknown] => ['-', one])
    : Object.entries(value).map(([key, one]) => [`${key}:`, one])
  if (entries.length === 0) return indent + (Array.isArray(value) ? '[]' : '{}')
  return entries
    .map(([head, one]) => {
      const text = toYamlText(one, level + 1)
      return `${indent}${head}${text.includes('\n') ? `\n${text}` : ` ${text.trimStart()}`}`
    })
    .join('\n')
}
