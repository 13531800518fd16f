/*
 * Draws fenced blocks whose info string names a kind of picture or video as HTML elements instead
 * of code. The content is either the address itself or JSON with a field that holds it. Blocks of
 * other kinds go on to the fence rule that was set before, so the order of installation decides
 * who is asked first.
 */
import type { MarkdownIt } from 'markdown-it'
import { MEDIA_FENCE_KINDS } from '../pluginTables'
import { endsInLine } from './unfinished'

type Kind = (typeof MEDIA_FENCE_KINDS)[number]

const isMedia = (kind: string): kind is Kind => (MEDIA_FENCE_KINDS as readonly string[]).includes(kind)

/**
 * Throws for broken JSON, for a bare null and for a field that is missing or no string; the fence
 * rule catches each of these.
 */
function fieldOf(json: string, name: string): string {
  const value = (JSON.parse(json) as Record<string, unknown>)[name]
  if (typeof value !== 'string') throw new TypeError(`A media block without "${name}"`)
  return value
}

/** Blocks that hold a picture or a video. One that can't be read is shown as it came. */
export function mediaFences(markdown: MarkdownIt): void {
  const { escapeHtml } = markdown.utils
  const others = markdown.renderer.rules.fence

  const picture = (address: string): string => `<img class="answer_image" alt="" src="${escapeHtml(address)}">`
  // whoever shows the answer plays it: `ConversationAnswer`
  const video = (address: string): string =>
    `<span class="answer_video_box" role="button" tabindex="0" aria-label="播放视频" data-answertype="hidream_video">` +
    `<video preload="metadata" src="${escapeHtml(address)}"></video></span>`
  const draw: Record<Kind, (content: string) => string> = {
    hidream_pic: picture,
    hidream_video: video,
    multi_image_url: (content) => picture(fieldOf(content, 'url')),
    tool_code_image: (content) => picture(fieldOf(content, 'url')),
    // {"base64":"AAAA"} becomes the address "data:image/png;base64,AAAA".
    multi_image_base64: (content) => picture(`data:image/png;base64,${fieldOf(content, 'base64')}`),
  }

  markdown.renderer.rules.fence = (tokens, index, ...rest) => {
    const { content = '', info = '' } = tokens[index] ?? {}
    const kind = info.trim()
    if (!isMedia(kind)) return others?.(tokens, index, ...rest) ?? ''
    // Asked before the content is read: such a block leaves no HTML at all, not even the paragraph
    // of the catch below.
    if (endsInLine(tokens[index])) return ''
    try {
      return `${draw[kind](content.trim())}\n`
    } catch {
      return `<p>${escapeHtml(content.trim())}</p>\n`
    }
  }
}
