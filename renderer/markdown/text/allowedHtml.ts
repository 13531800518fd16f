/** The HTML that answers may contain. Everything else that looks like a tag is shown as the text it is. */

const BLOCKS = `address article aside blockquote body caption center col colgroup dd details div dl dt figcaption figure
  footer h1 h2 h3 h4 h5 h6 head header hgroup hr html li main menu meta nav ol p pre section source summary table tbody
  td tfoot th thead title tr ul`
const INLINE = `a abbr audio b bdi bdo br cite code data del dfn em i img ins kbd mark q rb rp rt rtc ruby s samp small
  span strong sub sup time u var wbr`

const words = (list: string): string[] => list.split(/\s+/)

/** Tags that begin a block of HTML also when text follows on their line. */
export const blockTags: ReadonlySet<string> = new Set(words(BLOCKS))
/** Tags of whole documents. Inside a sentence they are spoken about, and as HTML would swallow its end. */
export const documentTags: ReadonlySet<string> = new Set(words('html head title meta body'))
export const allowedTags: ReadonlySet<string> = new Set([...blockTags, ...words(INLINE)])

const everywhere = words('align alt center bgcolor charset name content lang type class style')
const attributesOf: Record<string, string[]> = {
  a: words('href name target rel'),
  img: words('src alt title width height style loading'),
  ol: words('start reversed'),
  li: words('value'),
  audio: words('src controls autoplay loop preload'),
  source: words('src type'),
  video: words('src controls width height poster'),
  table: words('border cellpadding cellspacing'),
  td: words('colspan rowspan'),
  th: words('colspan rowspan'),
}

export const isAllowedAttribute = (tag: string, name: string): boolean =>
  everywhere.includes(name) || (attributesOf[tag]?.includes(name) ?? false)

/** Schemes of links and media addresses. A relative address would point into the program's own files. */
const schemes: Record<string, RegExp> = {
  a: /^(?:https?|mailto|tel):/i,
  // a drawing of a few lines may take the page all its time and memory
  img: /^(?:https?:|data:image\/(?:png|jpe?g|gif|webp)[;,])/i,
}
const mediaSchemes = /^https?:/i

export const isAllowedAddress = (tag: string, address: string): boolean =>
  (schemes[tag] ?? mediaSchemes).test(address.trim())

const color = /^(?:#[\da-f]{3,6}|rgba?\([\d\s.,%/]*\))$/i
const size = /^\d+(?:px|em|rem|%|auto)$/
const space = /^\d+(?:px|em|rem|%)$/
const spaces = /^[\d\s]+(?:px|em|rem|%)$/

const styles: Record<string, RegExp> = {
  color,
  'background-color': color,
  'font-size': /^\d+(?:px|em|rem|%|pt)$/,
  'font-weight': /^(?:\d+|bold|normal)$/,
  'text-align': /^(?:left|right|center|justify)$/,
  'text-decoration': /^(?:underline|line-through|none)$/,
  width: size,
  height: size,
  margin: spaces,
  padding: spaces,
  ...Object.fromEntries(
    ['top', 'bottom', 'left', 'right'].flatMap((side) => [
      [`margin-${side}`, space],
      [`padding-${side}`, space],
    ]),
  ),
  display: /^(?:block|inline|inline-block|none|flex)$/,
  float: /^(?:left|right|none)$/,
  clear: /^(?:left|right|both|none)$/,
}

/** The allowed declarations of an inline style: none that could lay something over the page. */
export function allowedStyle(style: string): string {
  const kept = style.split(';').flatMap((declaration) => {
    const [name = '', value = ''] = declaration.split(/:(.*)/s).map((part) => part.trim())
    return styles[name.toLowerCase()]?.test(value) ? [`${name}:${value}`] : []
  })
  return kept.join(';')
}
