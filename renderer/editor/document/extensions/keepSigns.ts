/** The stock marks and lists, changed where they would drop what is typed or pasted. */
import { type AnyExtension, InputRule, type Mark, type Node } from '@tiptap/core'
import { StarterKit } from '@tiptap/starter-kit'
import { marksToHtml } from '../formats'

/**
 * Whether Markdown would be read so. What follows may not be there yet: "__init__" goes on with ".py", and "_年_" with
 * "月_日".
 */
function isMark({ 0: text, input = '', index = 0 }: RegExpMatchArray): boolean {
  const marked = text.trim() + (input[index + text.length] ?? '')
  return !/^_(?:_|\p{Script=Han})/u.test(marked) && marksToHtml(marked).startsWith('<')
}

/** The stock rules take the signs out of "a == 1 或 b == 2" and "2 * 3 * 4". */
export const withStrictRules = (mark: Mark): Mark =>
  mark.extend({
    addInputRules() {
      return (this.parent?.() ?? []).map(
        ({ find, handler }) =>
          new InputRule({ find, handler: (found) => (isMark(found.match) ? handler(found) : null) }),
      )
    },
    // pasted text is read as Markdown as a whole, or not at all
    addPasteRules: () => [],
  })

function keepingSigns(extension: AnyExtension): AnyExtension {
  switch (extension.name) {
    case 'bold':
    case 'italic':
    case 'strike':
      return withStrictRules(extension as Mark)
    case 'code':
      // all marks but the link, whose address would be lost
      return (extension as Mark).extend({
        excludes: 'code bold italic strike underline highlight superscriptNotation textStyle',
        addPasteRules: () => [],
      })
    case 'orderedList':
      // its plugin would take pasted points before they are read as Markdown
      return (extension as Node).extend({ addProseMirrorPlugins: () => [] })
    default:
      return extension
  }
}

export const starterKit = StarterKit.extend({
  addExtensions() {
    return (this.parent?.() ?? []).map(keepingSigns)
  },
})
