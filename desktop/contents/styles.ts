import { randomUUID } from 'node:crypto'

/** Scripts that add a style sheet of the host to a document and take it away again. */
export const newStyleKey = (): string => `style-${randomUUID()}`

export const addStyles = (key: string, css: string): string => `{
  const sheet = Object.assign(new CSSStyleSheet(), { shellKey: ${JSON.stringify(key)} })
  sheet.replaceSync(${JSON.stringify(css)})
  document.adoptedStyleSheets = [...document.adoptedStyleSheets, sheet]
  undefined
}`

export const removeStyles = (key: string): string => `
  document.adoptedStyleSheets = document.adoptedStyleSheets.filter((sheet) => sheet.shellKey !== ${JSON.stringify(key)})
  undefined
`
