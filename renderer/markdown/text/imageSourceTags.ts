import type { MarkdownIt } from 'markdown-it'
import { rulesOf } from './rules'

const TAG = /<(unused[^<>]{1,2})>/y

/** The key of the picture tag at this place, such as "unused3". */
export function matchUnusedImageTag(text: string, at: number): string | undefined {
  TAG.lastIndex = at
  return TAG.exec(text)?.[1]
}

/** Passages of a document hold tags in place of its pictures; they become links that show the picture. */
export function imageSourceTags(markdown: MarkdownIt): void {
  markdown.inline.ruler.before('text', 'custom_tag', (state, silent) => {
    if (rulesOf(state.env).sourceIndex === undefined) return false
    const key = matchUnusedImageTag(state.src, state.pos)
    if (!key) return false
    if (!silent) state.push('custom_tag', 'span', 0).content = key
    state.pos += key.length + 2
    return true
  })
  const { escapeHtml } = markdown.utils
  markdown.renderer.rules.custom_tag = (tokens, index, _options, env) => {
    const key = escapeHtml(tokens[index]?.content ?? '')
    const source = escapeHtml(rulesOf(env).sourceIndex ?? '')
    return `<span class="doc-image-source-tag" role="button" tabindex="0" data-unusedkey="${key}" data-sourceindex="${source}">查看图片</span>`
  }
}
