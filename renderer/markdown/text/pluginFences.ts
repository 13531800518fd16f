/*
 * Turns fenced blocks whose info string is a key of `draw` into HTML for plugin calls, cards,
 * document states or a translation toolbar. The fence rule picks the drawing function by kind and
 * hands it the raw content; when that throws, the escaped text is shown instead. Other kinds go to
 * the fence rule found at installation. The HTML is put together as strings, so values from the
 * content have to be escaped where they are put in.
 */
import type { MarkdownIt } from 'markdown-it'
import { parseWithoutNulls } from '../../../shared/nulls'
import type { PLUGIN_FENCE_KINDS } from '../pluginTables'
import { escape as escapeHtml } from 'lodash-es'
import { rulesOf } from './rules'
import { renderTranslateToolbar } from './translateToolbar'
import { endsInLine } from './unfinished'

/**
 * Each field is optional because parsed content is only cast to this type. `posterTable` reads the
 * same data to tell an answer by the id of its first plugin.
 */
export interface PluginMetadata {
  pluginInvoked?: boolean
  pluginMetadataList?: { pluginId?: string; name?: string; logo?: string }[]
  enableTransBar?: boolean
  chatId?: string | number
  reqId?: string | number
}

interface PluginCard {
  url?: string
  image?: string
  title?: string
  description?: string
  icon?: string
  siteName?: string
}

const picture = (address: string | undefined): string => (address ? `<img alt="" src="${escapeHtml(address)}">` : '')

function calledPlugins({ pluginMetadataList }: PluginMetadata): string {
  // Throwing hands the block to the catch of the fence rule. An empty list passes and gives the
  // line without names.
  if (!pluginMetadataList) throw new TypeError('A plugin call without its plugins')
  const names = pluginMetadataList.map(
    ({ name, logo }) => `<span class="plugin-name">${picture(logo)}${escapeHtml(name)}</span>`,
  )
  return `<div class="plugin-called">当前调用的插件：${names.join('')}<span class="plugin-loading"></span></div>`
}

/** The body opens and closes by a click on the header, which names it. */
function callDetails(content: string, what: string): string {
  // Ties the header to its body: 0.4821 gives "plugin_4821". Each drawing makes a new one, so it
  // can't be relied on between two renderings.
  const id = `plugin_${Math.random().toString().slice(2)}`
  // Parsing and writing it again indents the JSON by two blanks; broken JSON throws here.
  const json = escapeHtml(JSON.stringify(JSON.parse(content), null, 2))
  return `<div class="plugin-call"><div class="plugin-call__header" data-target-id="${id}" role="button" tabindex="0"
    aria-expanded="false"><span>调用插件${what}</span><span class="plugin-call__toggle"></span></div><div
    class="plugin-call__body" id="${id}"><pre data-code="json" data-plain="true">${json}</pre></div></div>`
}

/**
 * The `escape` of lodash makes an empty string of undefined, so a missing text leaves its element
 * empty, while a missing picture is left out.
 */
function card({ url, image, title, description, icon, siteName }: PluginCard): string {
  return `<a class="plugin-card" href="${escapeHtml(url)}">${picture(image)}<strong>${escapeHtml(title)}</strong>
    <span>${escapeHtml(description)}</span><small>${picture(icon)}${escapeHtml(siteName)}</small></a>`
}

function documentNotice(content: string): string {
  // The content of a fence ends with a line break, which would make the exact comparisons below
  // fail.
  const status = content.replace(/[\r\n]/g, '')
  const notice = (state: string, words: string, more = ''): string =>
    `<div class="document-notice" data-state="${state}"><span>${words}</span>${more}</div>`
  if (/^(?:uploaded|texted|spliting|splited|vectoring)$/.test(status))
    return notice('busy', '文档解析中：', `<span class="document-progress" data-stage="${status}"></span>`)
  if (status === 'failed') return notice('failed', '文档解析失败，网络超时')
  if (status !== 'vectored') return ''
  const note = '*注：在此对话中，您可以提出文档相关的问题，Ondrel会给出准确的答案'
  return notice('done', '文档解析完成，以下为此文档摘要内容', `<small>${note}</small>`)
}

function metadata(content: string, translation: string | undefined): string {
  const data = parseWithoutNulls(content) as PluginMetadata
  // A plugin call wins when both flags are set.
  if (data.pluginInvoked) return calledPlugins(data)
  if (data.enableTransBar) return renderTranslateToolbar(data.chatId ?? '', data.reqId ?? '', translation)
  return '<span style="display:none"></span>'
}

type Kind = (typeof PLUGIN_FENCE_KINDS)[number]

/**
 * Only `metadata` makes use of the translation.
 */
const draw: Record<Kind, (content: string, translation?: string) => string> = {
  metadata,
  plugin_debug_param: (content) => callDetails(content, '入参'),
  plugin_debug_response: (content) => callDetails(content, '返回结果'),
  plugin_cards: (content) => {
    // Without a `data` list the call of `map` throws, and the block is shown as text.
    const { data } = parseWithoutNulls(content) as { data: PluginCard[] }
    return `<div class="plugin-cards">${data.map(card).join('')}</div>`
  },
  plugin_chat_file: documentNotice,
}
/**
 * Looks at own keys only, so that an info string like "constructor" isn't taken for a kind.
 */
const isPlugin = (kind: string): kind is Kind => Object.hasOwn(draw, kind)

/** Blocks that plugins write into answers. One that can't be read is shown as it came. */
export function pluginFences(markdown: MarkdownIt): void {
  const others = markdown.renderer.rules.fence
  markdown.renderer.rules.fence = (tokens, index, options, env, renderer) => {
    const { content = '', info = '' } = tokens[index] ?? {}
    const kind = info.trim()
    if (!isPlugin(kind)) return others?.(tokens, index, options, env, renderer) ?? ''
    if (endsInLine(tokens[index])) return ''
    try {
      return `${draw[kind](content, rulesOf(env).translation)}\n`
    } catch {
      return `<p>${escapeHtml(content.trim())}</p>\n`
    }
  }
}
