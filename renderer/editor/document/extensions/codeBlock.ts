import { CodeBlockLowlight } from '@tiptap/extension-code-block-lowlight'
import { common, createLowlight } from 'lowlight'

const lowlight = createLowlight(common)
type Tree = ReturnType<typeof lowlight.highlight>

const drawn = new Map<string, Tree>()
const plain = (text: string): Tree => ({ type: 'root', children: [{ type: 'text', value: text }] })

/** Every key inside a code block asks for all blocks again: what was coloured before is remembered. */
const colours = {
  listLanguages: lowlight.listLanguages,
  registered: lowlight.registered,
  // trying all languages holds up the page, and guesses wrongly
  highlightAuto: plain,
  highlight(language: string, text: string): Tree {
    if (!lowlight.registered(language) || text.length > MOST) return plain(text)
    const key = `${language}\n${text}`
    const tree = drawn.get(key) ?? lowlight.highlight(language, text)
    drawn.delete(key) // the newest are at the end
    drawn.set(key, tree)
    if (drawn.size > 200) drawn.delete(drawn.keys().next().value!)
    return tree
  },
}
/** Characters that can be coloured between two frames. */
const MOST = 20_000

/** Reads older documents' diagrams as code, too: they kept their source beside a drawing. */
export const codeBlock = CodeBlockLowlight.extend({
  parseHTML() {
    return [
      {
        tag: 'div[data-type="mermaid-diagram"]',
        preserveWhitespace: 'full',
        contentElement: 'pre.mermaid-source',
        attrs: { language: 'mermaid' },
        priority: 60,
      },
      ...(this.parent?.() ?? []),
    ]
  },
}).configure({ lowlight: colours })
