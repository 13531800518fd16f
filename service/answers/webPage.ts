/** The text of a web page, read as anybody can read it. */
export interface WebPage {
  title: string
  /** Text before the first heading has an empty one. */
  sections: { heading: string; level: number; sentences: string[] }[]
}

const PATIENCE_MS = 5_000
const LONGEST = 2_000_000
const ENTITIES: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', nbsp: ' ' }

/** Nothing when the address leads to no page with text. */
export async function readWebPage(address: string): Promise<WebPage | undefined> {
  if (!/^https?:\/\//i.test(address)) return undefined
  try {
    const response = await fetch(address, { signal: AbortSignal.timeout(PATIENCE_MS) })
    const isPage = response.ok && response.headers.get('content-type')?.includes('html')
    return isPage ? readHtml((await response.text()).slice(0, LONGEST)) : undefined
  } catch (error) {
    console.warn(`${address} can't be read:`, error)
    return undefined
  }
}

function readHtml(html: string): WebPage | undefined {
  const visible = html.replace(/<(script|style|nav|footer|noscript|template)\b[^]*?<\/\1>|<!--[^]*?-->/gi, ' ')
  const title = textOf(/<title[^>]*>([^]*?)<\/title>/i.exec(visible)?.[1] ?? '')
  const sections: WebPage['sections'] = [{ heading: '', level: 1, sentences: [] }]
  for (const [, tag = '', content = ''] of visible.matchAll(/<(h[1-4]|p|li)\b[^>]*>([^]*?)<\/\1>/gi)) {
    const text = textOf(content)
    if (/^h/i.test(tag)) sections.push({ heading: text, level: Number(tag[1]), sentences: [] })
    else sections.at(-1)?.sentences.push(...text.split(/(?<=[。！？!?])|(?<=\.)\s/).filter(Boolean))
  }
  const told = sections.filter(({ heading, sentences }) => heading !== title && (heading || sentences.length > 0))
  return told.length > 0 ? { title: title || told[0]?.heading || '网页', sections: told } : undefined
}

function textOf(html: string): string {
  // an attribute may hold ">", such as a function
  const text = html
    .replace(/<(?:"[^"]*"|'[^']*'|[^"'>])*>/g, '')
    .replace(/&(\w+);/g, (entity, name: string) => ENTITIES[name] ?? entity)
  return text.replace(/\s+/g, ' ').trim()
}
