import type { MarkdownOptions } from './markdownToHtml'
import { fenced, inTicks, quoted, tableText } from './markdownParts'

type Context = MarkdownOptions & { depth?: number }

export function htmlToMarkdown(html: string, options: MarkdownOptions = {}): string {
  const template = document.createElement('template')
  template.innerHTML = html // runs nothing
  return elementsToMarkdown(template.content, options)
}

/** The blocks inside of a node, a blank line between two. */
export const elementsToMarkdown = (parent: ParentNode & Node, options: MarkdownOptions = {}): string =>
  blocksOf(parent, options).join('\n\n')

const BLOCKS = new Set('P H1 H2 H3 H4 H5 H6 PRE BLOCKQUOTE UL OL HR TABLE DIV IMG'.split(' '))

function blocksOf(parent: Node, context: Context): string[] {
  const blocks: string[] = []
  let line = ''
  const finish = (): void => {
    if (line.trim()) blocks.push(line.trim())
    line = ''
  }
  for (const node of parent.childNodes) {
    if (node instanceof Element && BLOCKS.has(node.tagName)) {
      finish()
      blocks.push(...blockOf(node, context).filter(Boolean))
    } else line += inlineOf(node, context)
  }
  finish()
  return blocks
}

function blockOf(element: Element, context: Context): string[] {
  const { tagName: tag } = element
  const text = (): string => inlinesOf(element, context).trim()
  if (/^H\d$/.test(tag)) return [text() && `${'#'.repeat(Number(tag[1]))} ${text().replaceAll('\n', ' ')}`]
  if (tag === 'HR') return ['---']
  if (tag === 'IMG') return [inlineOf(element, context)]
  if (tag === 'PRE') return [codeOf(element)]
  if (tag === 'BLOCKQUOTE') return [quoted(blocksOf(element, context).join('\n\n'))]
  if (tag === 'UL' || tag === 'OL') return [listOf(element, { ...context, depth: 0 })]
  if (tag === 'TABLE') return [tableOf(element, context)]
  if (element.matches('[data-type="mermaid-diagram"]')) {
    const source = element.getAttribute('data-content') ?? element.querySelector('pre.mermaid-source')?.textContent
    return [source?.trim() ? fenced(source.trim(), 'mermaid') : '']
  }
  return blocksOf(element, context)
}

function codeOf(pre: Element): string {
  const code = pre.querySelector('code')
  const [, language] = /language-(\S+)/.exec(code?.className ?? '') ?? []
  return fenced((code ?? pre).textContent, pre.hasAttribute('data-mermaid') ? 'mermaid' : language)
}

function listOf(list: Element, context: Context): string {
  const { depth = 0, bulletListMarker = '-' } = context
  const indent = '  '.repeat(depth)
  const items = [...list.children].filter(({ tagName }) => tagName === 'LI')
  return items
    .map((item, index) => {
      const mark = list.tagName === 'OL' ? `${index + 1}.` : bulletListMarker
      const own = document.createElement('div')
      const nested: string[] = []
      for (const child of item.childNodes) {
        if (child instanceof Element && /^[OU]L$/.test(child.tagName))
          nested.push(listOf(child, { ...context, depth: depth + 1 }))
        else own.append(child.cloneNode(true))
      }
      // what follows the first line is indented under it
      const text = blocksOf(own, context).join('\n').replaceAll('\n', `\n${indent}  `)
      return [`${indent}${mark} ${text}`, ...nested].join('\n')
    })
    .join('\n')
}

const tableOf = (table: Element, context: Context): string =>
  tableText(
    [...table.querySelectorAll('tr')].map((row) =>
      [...row.children].map((cell) => blocksOf(cell, { ...context, breaks: true }).join('\n')),
    ),
  )

const inlinesOf = (parent: Node, context: Context): string =>
  [...parent.childNodes].map((node) => inlineOf(node, context)).join('')

const SIGNS: Record<string, string> = {
  STRONG: '**',
  B: '**',
  EM: '*',
  I: '*',
  MARK: '==',
  DEL: '~~',
  S: '~~',
  SUP: '^',
}

function inlineOf(node: Node, context: Context): string {
  if (node instanceof Text) return escapeTags(node.data)
  if (!(node instanceof Element)) return ''
  const { tagName: tag } = node
  if (BLOCKS.has(tag) && tag !== 'IMG') return blockOf(node, context).join('\n')
  const text = inlinesOf(node, context)
  if (tag === 'BR') return context.breaks ? '\n' : '  \n'
  if (tag === 'CODE') return inTicks(node.textContent)
  if (tag === 'U') return `<u>${text}</u>`
  if (tag === 'A') return node.hasAttribute('href') ? `[${text}](${node.getAttribute('href')})` : text
  if (tag === 'IMG') {
    const [address, alt] = [node.getAttribute('src'), node.getAttribute('alt') ?? '']
    return address ? `![${alt}](${address})` : ''
  }
  const style = node.getAttribute('style') ?? ''
  if (tag === 'SPAN' && /color:|background:/.test(style))
    return `<span style="${style.replaceAll('"', "'")}">${text}</span>`
  return SIGNS[tag] ? marked(SIGNS[tag], text, node) : text
}

/** Signs hold only at the edge of words and apart from others: blanks go outside, and elsewhere the tag itself stays. */
function marked(sign: string, text: string, element: Element): string {
  const inner = text.trim()
  if (!inner) return text
  const [before = '', after = ''] = text.split(inner)
  const { previousSibling: last, nextSibling: next, localName: tag } = element
  const isTight =
    (!before && (isEmphasis(last) || /\w$/.test(last?.textContent ?? ''))) ||
    (!after && (isEmphasis(next) || /^\w/.test(next?.textContent ?? '')))
  const whole = isTight && sign.startsWith('*') ? `<${tag}>${inner}</${tag}>` : sign + inner + sign
  return before + whole + after
}

const isEmphasis = (node: Node | null): boolean => node instanceof Element && node.matches('strong, b, em, i')

/** Text that speaks about tags or entities must not become them. */
const escapeTags = (text: string): string => text.replace(/&(?=#?\w+;)/g, '&amp;').replace(/<(?=[a-z/!])/gi, '&lt;')
