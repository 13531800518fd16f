/*
 * Joins YAML metadata, the title, the text and the AI notice into one Markdown file and has the
 * browser download it.
 */
import type { Editor } from '@tiptap/core'
import { editorJsonToMarkdown, toYamlText } from '../formats'
import { contextOf } from '../instanceContext'
import { DEFAULT_AIGC_METADATA } from '../labelling'
import { AI_NOTICE, exportFileBaseName, saveAs, titleOf } from './fileNames'

/** The document with its title as the first heading. */
export function buildDocumentMarkdown(editor: Editor): string {
  const title = titleOf(editor)
  // Without a title the left side is an empty string, so no bare # stands at the top.
  return (title && `# ${title}\n\n`) + editorJsonToMarkdown(editor.getJSON().content)
}

export function exportMarkdownFile(editor: Editor): void {
  const { exportMetadata = { AIGC: DEFAULT_AIGC_METADATA } } = contextOf(editor).get()
  const text = `---\n${toYamlText(exportMetadata)}\n---\n\n${buildDocumentMarkdown(editor)}`
  const content = new Blob([`${text.trimEnd()}\n\n${AI_NOTICE}\n`], { type: 'text/markdown;charset=utf-8' })
  saveAs(content, `${exportFileBaseName(editor)}.md`)
}
