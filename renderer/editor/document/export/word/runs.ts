/*
 * Turns the inline content of one block into the children of a Word paragraph. Each text node gets
 * its formatting from its marks, then the block's look is laid over it, and a link wraps the
 * result. Pictures are taken from a map that must be filled beforehand, since nothing is loaded
 * here. Nodes of other kinds are left out.
 */
import type { JSONContent } from '@tiptap/core'
import { ExternalHyperlink, ImageRun, type IRunOptions, type ParagraphChild, TextRun } from 'docx'
import { fitPicture, isPicture, type Pictures, sourceOf } from './pictures'
import { CODE_FONT, COLORS, FONT, points, SIZES } from './theme'
import { toColorHex } from './toColorHex'

/** What a block gives to all its words. */
export type Look = Pick<IRunOptions, 'size' | 'bold' | 'italics' | 'color'>

type Marks = NonNullable<JSONContent['marks']>
const markOf = (marks: Marks, type: string) => marks.find((mark) => mark.type === type)

/** What stands in a block, as Word writes it. */
export function writeRuns(nodes: readonly JSONContent[] = [], look: Look, pictures: Pictures): ParagraphChild[] {
  const runs = nodes.flatMap((node): ParagraphChild[] => {
    if (node.type === 'text') return writeText(node, look)
    if (isPicture(node)) return [writePicture(node, pictures)]
    if (node.type === 'hardBreak') return [new TextRun({ break: 1 })]
    return []
  })
  // A block without usable content still yields one empty run, so callers never get an empty list.
  return runs.length > 0 ? runs : [new TextRun('')]
}

function writeText({ text = '', marks = [] }: JSONContent, look: Look): ParagraphChild[] {
  // The block's look comes last and wins: a size it sets replaces the body size from `lookOf`.
  const run = { text, ...lookOf(marks), ...look }
  const address = String(markOf(marks, 'link')?.attrs?.href ?? '')
  const words = address
    ? new ExternalHyperlink({
        link: address,
        children: [new TextRun({ ...run, underline: { type: 'single' }, color: COLORS.link })],
      })
    : new TextRun(run)
  // A function, because the two backticks around code must be separate runs.
  const tick = () => new TextRun({ text: '`', font: CODE_FONT, size: points(SIZES.small), color: COLORS.code })
  return markOf(marks, 'code') ? [tick(), words, tick()] : [words]
}

function lookOf(marks: Marks): IRunOptions {
  const { color, backgroundColor } = markOf(marks, 'textStyle')?.attrs ?? {}
  const isLink = Boolean(markOf(marks, 'link'))
  const look: IRunOptions = {
    bold: Boolean(markOf(marks, 'bold')),
    italics: Boolean(markOf(marks, 'italic')),
    strike: Boolean(markOf(marks, 'strike')),
    superScript: Boolean(markOf(marks, 'superscriptNotation')),
    ...((isLink || markOf(marks, 'underline')) && { underline: { type: 'single' } }),
    size: points(SIZES.body),
    font: FONT,
    color: toColorHex(color) ?? (isLink ? COLORS.link : COLORS.text),
  }
  const shade = (fill: string) => ({ shading: { type: 'clear' as const, color: 'auto', fill } })
  // Code returns early, so its colour replaces the text's own, and neither background nor
  // highlight reaches it.
  if (markOf(marks, 'code'))
    return { ...look, bold: true, font: CODE_FONT, color: COLORS.code, ...shade(COLORS.codeShade) }
  // A background that is transparent or unreadable gives undefined here, and the highlight mark
  // then still counts.
  const background = toColorHex(backgroundColor)
  if (background) return { ...look, ...shade(background) }
  return markOf(marks, 'highlight') ? { ...look, highlight: 'yellow' } : look
}

function writePicture(node: JSONContent, pictures: Pictures): ParagraphChild {
  const { alt } = node.attrs ?? {}
  const picture = pictures.get(sourceOf(node))
  if (picture) {
    const { type, data } = picture
    const name = { name: String(alt || '图片'), title: String(alt || ''), description: String(alt || '') }
    return new ImageRun({ type, data, transformation: fitPicture(picture, node.attrs), altText: name })
  }
  // Null and a missing entry differ: only null prints the address after the placeholder.
  const text = picture === null ? `[图片: ${alt || '下载失败'}] ${sourceOf(node)}` : `[图片: ${alt || '无效'}]`
  return new TextRun({ text, italics: true, color: COLORS.note })
}
