/** Details of searches on the web and of pages that were visited. */
import {
  collectSearchResults,
  firstFilledArray,
  firstWords,
  parseJsonText,
  stripUntrustedWrapper,
  type Fields,
} from '../../../conversation'
import { clipBlock, clipLine } from '../../../shell/texts/clip'
import { bullets, entryText, fieldLine, fieldsOf, joinBlocks, link, pick } from './blocks'

const MOST_QUERIES = 6
const MOST_SOURCES = 8
const MOST_LINKS = 6

/**
 * Several queries are joined into one text. Empty entries are dropped before the limit applies,
 * and the single-query fields are read when no usable list entry is left.
 */
function queryOf(input: Fields, result: Fields): string {
  const list = firstFilledArray(input.queries, input.queryList, result.queries)
  const queries = list.map((entry) => entryText(entry, 'query', 'q', 'text')).filter(Boolean)
  const listed = queries.slice(0, MOST_QUERIES).join('；')
  return listed || pick(input, 'query', 'q', 'keyword', 'keywords', 'text') || pick(result, 'query', 'q', 'keyword')
}

/**
 * The answer may be JSON itself or JSON inside a wrapper. A second parse, without the wrapper, is
 * tried when the first one leaves a string.
 */
function payloadOf(result: unknown): unknown {
  const parsed = parseJsonText(result)
  return typeof parsed === 'string' ? parseJsonText(stripUntrustedWrapper(parsed)) : parsed
}

/**
 * The `g` flag is required: replaceAll throws on a pattern without it. Brackets and quotes end an
 * address, so the punctuation around it stays out of the link.
 */
const ADDRESS = /https?:\/\/[^\s)）\]>"]+/g
const withLinks = (text: string): string =>
  text.replaceAll(ADDRESS, (address) => link(address.replace(/^https?:\/\/(?:www\.)?/, '').slice(0, 80), address))

const DATE = /\d{4}[-/.年]\d{1,2}[-/.月]\d{1,2}|\d{2}[-/.]\d{1,2}[-/.]\d{1,2}/
/**
 * Names that say nothing about the site; siteOf goes on to the host name for them. Entries must be
 * in lower case, because the name is lowered before the lookup.
 */
const GENERIC_SOURCES = new Set(['aggregate_search', 'dbq'])

function siteOf(source: Fields, address: string): string {
  const name = pick(source, 'source', 'Source', 'site', 'author') || pick(fieldsOf(source.Metadata), 'source_name')
  if (name && !GENERIC_SOURCES.has(name.toLowerCase())) return name
  // `new URL` throws on an address it cannot parse, so the check has to come first; such a source
  // simply has no site.
  return URL.canParse(address) ? new URL(address).hostname.replace(/^www\./, '') : ''
}

function dateOf(source: Fields): string {
  const given =
    pick(source, 'date', 'UpdatedAt', 'publishTime', 'publish_time', 'time', 'sourceDate') ||
    pick(fieldsOf(source.Metadata), 'published_at')
  // Without a date field, the first thing in the descriptive text that looks like a date is taken.
  // It is matched by shape alone and not checked against a calendar.
  return given || (DATE.exec(pick(source, 'description', 'snippet', 'content', 'Summary', 'Content'))?.[0] ?? '')
}

function formatSource(entry: unknown, index: number): string {
  // A bare string becomes a source with just a title, so the steps below need no case of their own
  // for it.
  const source = typeof entry === 'string' ? { title: entry } : fieldsOf(entry)
  const address = pick(source, 'url', 'URL', 'link', 'href')
  const title = pick(source, 'title', 'Title', 'name', 'url', 'URL') || `结果 ${index + 1}`
  const meta = [siteOf(source, address), dateOf(source)].filter(Boolean).join(' · ')
  const snippet = pick(source, 'snippet', 'summary', 'Summary', 'description', 'content', 'Content', 'text')
  return joinBlocks(`### ${index + 1}. ${link(title, address)}`, meta && `_${meta}_`, clipLine(snippet, 120))
}

export function formatWebSearch(input: Fields, result: unknown): string {
  const query = fieldLine('检索词', clipLine(queryOf(input, fieldsOf(result)), 260))
  const payload = payloadOf(result)
  const sources = collectSearchResults(payload)
  if (sources.length > 0) {
    // With sources, the search heading depends on the query: without one the text starts directly
    // with the first result.
    return joinBlocks(query && `### 联网搜索\n${query}`, ...sources.slice(0, MOST_SOURCES).map(formatSource))
  }
  const summary = firstWords(
    pick(fieldsOf(payload), 'summary', 'answer', 'content', 'text', 'output', 'result'),
    payload,
  )
  // The order matters: the wrapper is removed while the text is whole, and links are made after
  // clipping, which could otherwise cut through the Markdown of a link.
  const shown = withLinks(clipBlock(stripUntrustedWrapper(summary), 900))
  return joinBlocks(
    '### 联网搜索',
    query,
    shown ? `#### 返回内容\n\n${shown}` : '本次联网搜索已完成，但没有返回结构化来源列表。',
  )
}

export function formatBrowser(input: Fields, result: unknown): string {
  const page = fieldsOf(result)
  const address = pick(page, 'url', 'current_url', 'href') || pick(input, 'url', 'href')
  const action = clipLine(pick(input, 'action', 'command', 'selector', 'text'), 180)
  // A page returned as plain text has no fields to pick from, so the result itself serves as the
  // summary.
  const summary = firstWords(pick(page, 'summary', 'markdown', 'content', 'text', 'result', 'message'), result)
  const links = firstFilledArray(page.links, page.results, page.items).slice(0, MOST_LINKS)
  // An entry without an address is still listed, as a label that is not a link; one without a
  // label is numbered from 1.
  const lines = links.map((entry, index) =>
    link(
      entryText(entry, 'title', 'text', 'name', 'address') || `链接 ${index + 1}`,
      pick(fieldsOf(entry), 'url', 'href', 'link'),
    ),
  )
  const blocks = [
    fieldLine('页面', pick(page, 'title', 'page_title') || pick(input, 'title')),
    address && fieldLine('地址', link(address, address)),
    fieldLine('动作', action),
    summary && `#### 页面摘要\n${clipBlock(stripUntrustedWrapper(summary), 1200)}`,
    lines.length > 0 && `#### 页面链接\n${bullets(lines)}`,
  ]
  // The fixed sentence appears when neither the call nor the page gave anything to show.
  const hasAny = blocks.some(Boolean)
  return joinBlocks('### 浏览器操作', ...(hasAny ? blocks : ['已完成浏览器操作，本次没有返回需要展开的页面内容。']))
}
