/*
 * Makes a Word file of the document and has it downloaded. writeDocx takes title and content from
 * the editor, loads the pictures, and only then lets BlockWriter turn the content into blocks,
 * because the writer can't wait for a picture. The title goes before the blocks as a heading, the
 * AI notice after them.
 */
import type { Editor } from '@tiptap/core'
import { Document, Packer, Paragraph, TextRun } from 'docx'
import { editorMessage } from '../../../service/editorMessage'
import { contextOf } from '../../instanceContext'
import { DEFAULT_AIGC_METADATA } from '../../labelling'
import { AI_NOTICE, exportFileBaseName, saveAs, titleOf } from '../fileNames'
import { BlockWriter } from './blocks'
import { loadPictures } from './pictures'
import { AFTER_PARAGRAPH, COLORS, FONT, numbering, points, SIZES, spacingOf, styles } from './theme'

/** Saves the document as a Word file. */
export async function exportToDocx(editor: Editor): Promise<void> {
  // Taken before the wait, as the title may be edited while pictures load.
  const name = `${exportFileBaseName(editor)}.docx`
  saveAs(await writeDocx(editor), name)
}

/** No XML can hold these. Texts of PDF files have some. */
const FORBIDDEN = /[^\t\n\r\u0020-\uD7FF\uE000-\uFFFD\u{10000}-\u{10FFFF}]/gu

/**
 * Returns a plain copy with the strings cleaned at any depth; halves of surrogate pairs go too,
 * whole pairs stay.
 */
const allowed = <T>(record: T): T =>
  JSON.parse(JSON.stringify(record), (_key, value: unknown) =>
    typeof value === 'string' ? value.replace(FORBIDDEN, '') : value,
  ) as T

export async function writeDocx(editor: Editor): Promise<Blob> {
  // The default also stands in when there is metadata without AIGC.
  const { AIGC = DEFAULT_AIGC_METADATA } = contextOf(editor).get().exportMetadata ?? {}
  const { title, content } = allowed({ title: titleOf(editor), content: editor.getJSON().content })
  const pictures = await loadPictures(content)
  // Counts addresses, not places: a missing picture that is used twice counts once.
  const missing = [...pictures.values()].filter((picture) => !picture).length
  // most sites give their pictures to no other page
  if (missing > 0) editorMessage.warning(`有 ${missing} 张图片无法放入 Word 文档，文档里是它们的地址`)
  const blocks = new BlockWriter(pictures).write(content)
  const heading = new Paragraph({
    heading: 'Heading1',
    spacing: spacingOf(AFTER_PARAGRAPH * 1.5, 360),
    children: [
      new TextRun({ text: title, bold: true, size: points(SIZES.headings[0]), color: COLORS.text, font: FONT }),
    ],
  })
  const notice = new Paragraph({ spacing: { before: 0, after: AFTER_PARAGRAPH }, children: [new TextRun(AI_NOTICE)] })
  const file = new Document({
    creator: 'Zelv Editor',
    lastModifiedBy: 'Zelv Editor',
    title: title || 'document',
    description: 'Exported from Zelv',
    customProperties: [{ name: 'AIGC', value: JSON.stringify(AIGC) }],
    styles,
    numbering,
    sections: [{ children: [...(title ? [heading] : []), ...blocks, notice] }],
  })
  return Packer.toBlob(file)
}
