import { type Editor, Extension } from '@tiptap/core'
import { Fragment } from '@tiptap/pm/model'
import { Plugin, PluginKey } from '@tiptap/pm/state'
import {
  htmlToMarkdown,
  looksLikeMarkdown,
  markdownToHtml,
  type MarkdownOptions,
  normalizePastedMarkdown,
} from '../formats'
import { markdownBlocks } from '../writing/readBlocks'

interface Options extends MarkdownOptions {
  transformPastedText: boolean
}

declare module '@tiptap/core' {
  interface Storage {
    markdown: { getMarkdown: () => string; setMarkdown: (markdown: string) => boolean }
  }
  interface Commands<ReturnType> {
    markdown: { setMarkdown: (markdown: string) => ReturnType }
  }
}

/** Reads and writes the document as Markdown, and turns pasted Markdown into what it means. */
export const markdown = Extension.create<Options>({
  name: 'markdown',
  addOptions: () => ({ breaks: true, bulletListMarker: '-', transformPastedText: true }),
  onBeforeCreate() {
    const { editor, options } = this
    Object.assign(editor.storage.markdown, {
      getMarkdown: () => htmlToMarkdown(editor.getHTML(), options),
      setMarkdown: (text: string) => editor.commands.setMarkdown(text),
    })
  },
  addCommands() {
    return {
      setMarkdown:
        (text) =>
        ({ commands }) =>
          commands.setContent(markdownToHtml(text, this.options)),
    }
  },
  addProseMirrorPlugins() {
    const { editor, options } = this
    return [
      new Plugin({
        key: new PluginKey('markdown-paste'),
        props: {
          handlePaste(view, { clipboardData }) {
            if (!options.transformPastedText || !clipboardData || clipboardData.getData('text/html').trim())
              return false
            // code takes text as it is
            if (view.state.selection.$from.parent.type.spec.code) return false
            const text = clipboardData.getData('text/plain')
            if (!looksLikeMarkdown(text)) return false
            insertMarkdown(editor, normalizePastedMarkdown(text))
            return true
          },
        },
      }),
    ]
  },
})

/** One paragraph alone goes into the line of the cursor. */
function insertMarkdown(editor: Editor, text: string): void {
  const blocks = Fragment.from(markdownBlocks(editor.schema, text))
  const isLine = blocks.childCount === 1 && blocks.firstChild!.type.name === 'paragraph'
  editor
    .chain()
    .focus()
    .insertContent(isLine ? blocks.firstChild!.content : blocks)
    .scrollIntoView()
    .run()
}
