/*
 * Puts Markdown in and out of the editor, with HTML as the step between in both directions. For a
 * paste, the plugin's handlers run in a fixed order: the first notes whether the text must stay as
 * copied, the second builds plain paragraphs from it, and the last may insert it as Markdown
 * instead. If that one declines, the plain paragraphs go in.
 */
import { Extension } from '@tiptap/core'
import { Fragment, type Mark, type Schema, Slice } from '@tiptap/pm/model'
import { Plugin, PluginKey } from '@tiptap/pm/state'
import { pasteMarkdown } from '../edits'
import {
  htmlToMarkdown,
  looksLikeMarkdown,
  markdownToHtml,
  type MarkdownOptions,
  normalizePastedMarkdown,
} from '../formats'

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
    let isAsCopied = false
    return [
      new Plugin({
        key: new PluginKey('markdown-paste'),
        props: {
          /** @param isPlain pasted with Shift, or into code */
          transformPastedText(text, isPlain) {
            // Kept for `handlePaste`, which isn't told of Shift or code. ProseMirror calls this
            // one earlier in the same paste.
            isAsCopied = isPlain
            return text
          },
          // The text takes on the marks of the place where it goes in. Line ends become "\n"
          // first, as `plainText` splits only by that.
          clipboardTextParser: (text, $context, _isPlain, { state }) =>
            plainText(text.replace(/\r\n?/g, '\n'), state.schema, $context.marks()),
          handlePaste(view, { clipboardData }) {
            if (!options.transformPastedText || !clipboardData || clipboardData.getData('text/html').trim())
              return false
            const text = normalizePastedMarkdown(clipboardData.getData('text/plain'))
            return !isAsCopied && looksLikeMarkdown(text) && pasteMarkdown(editor, text)
          },
        },
      }),
    ]
  },
})

/** Each line is a paragraph, unless blank lines or indentation show that the text has paragraphs of its own. */
function plainText(text: string, schema: Schema, marks: readonly Mark[]): Slice {
  const { paragraph, hardBreak } = schema.nodes
  // "a\nb" becomes two paragraphs, but "a\n  b" stays one with a line break in it. Of three line
  // ends in a row, two part the paragraphs and the third becomes a break at the start of the next.
  const hasOwn = /\n\n|^[ \t]+\S/m.test(text)
  const paragraphs = text.split(hasOwn ? '\n\n' : '\n').map((lines) =>
    paragraph!.create(
      null,
      lines
        .split('\n')
        .flatMap((line, index) => [
          ...(index > 0 ? [hardBreak!.create()] : []),
          ...(line ? [schema.text(line, marks)] : []),
        ]),
    ),
  )
  // Open at both ends, so that the first and last lines join the text around the cursor. There is
  // at least one paragraph even for an empty text, as `split` never gives an empty list.
  return new Slice(Fragment.from(paragraphs), 1, 1)
}
