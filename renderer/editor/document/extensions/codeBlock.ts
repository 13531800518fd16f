import { getChangedRanges } from '@tiptap/core'
import { CodeBlock } from '@tiptap/extension-code-block'
import type { Node } from '@tiptap/pm/model'
import { Plugin } from '@tiptap/pm/state'
import { Decoration, DecorationSet } from '@tiptap/pm/view'
import { common, createLowlight } from 'lowlight'

const lowlight = createLowlight(common)
type Colours = ReturnType<typeof lowlight.highlight>['children']

/** Characters that can be coloured between two frames. */
const MOST = 20_000

interface Span {
  from: number
  to: number
  class: string
}

/** Blocks never change, so each is coloured once. */
const known = new WeakMap<Node, readonly Span[]>()

function spansOf(block: Node): readonly Span[] {
  const { textContent: text, attrs } = block
  const language = String(attrs.language ?? '')
  // no guessing: trying all languages holds up the page, and guesses wrongly
  const isReadable = text.length <= MOST && lowlight.registered(language)
  const spans = known.get(block) ?? (isReadable ? readSpans(lowlight.highlight(language, text).children) : [])
  known.set(block, spans)
  return spans
}

function readSpans(colours: Colours, names: readonly string[] = [], from = 0): Span[] {
  const spans: Span[] = []
  for (const part of colours) {
    if (part.type === 'element') {
      const inner = [...names, ...((part.properties.className as string[] | undefined) ?? [])]
      spans.push(...readSpans(part.children, inner, from))
      from += lengthOf(part.children)
    } else if (part.type === 'text') {
      if (names.length > 0) spans.push({ from, to: from + part.value.length, class: names.join(' ') })
      from += part.value.length
    }
  }
  return spans
}

const lengthOf = (colours: Colours): number =>
  colours.reduce(
    (sum, part) =>
      sum + (part.type === 'text' ? part.value.length : part.type === 'element' ? lengthOf(part.children) : 0),
    0,
  )

/** Colours the code blocks of a part of the document anew. */
function colour(set: DecorationSet, doc: Node, start: number, end: number): DecorationSet {
  doc.nodesBetween(Math.max(0, start), Math.min(doc.content.size, end), (node, at) => {
    if (node.type.name !== 'codeBlock') return !node.isTextblock
    const spans = spansOf(node).map(({ from, to, ...look }) => Decoration.inline(at + 1 + from, at + 1 + to, look))
    set = set.remove(set.find(at, at + node.nodeSize)).add(doc, spans)
    return false
  })
  return set
}

const colours = (): Plugin<DecorationSet> =>
  new Plugin<DecorationSet>({
    state: {
      init: (_, { doc }) => colour(DecorationSet.empty, doc, 0, doc.content.size),
      apply: (tr, before) =>
        tr.docChanged
          ? getChangedRanges(tr).reduce(
              // a change at an edge may have joined two blocks
              (set, { newRange: { from, to } }) => colour(set, tr.doc, from - 1, to + 1),
              before.map(tr.mapping, tr.doc),
            )
          : before,
    },
    props: {
      decorations(state) {
        return this.getState(state)
      },
    },
  })

/** Reads older documents' diagrams as code, too: they kept their source beside a drawing. */
export const codeBlock = CodeBlock.extend({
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
  addProseMirrorPlugins() {
    return [...(this.parent?.() ?? []), colours()]
  },
})
