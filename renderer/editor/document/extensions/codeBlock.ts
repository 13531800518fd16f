/*
 * Extends the code block with syntax colours, which are drawn as decorations and never enter the
 * document. The plugin's state holds the decorations and whether a block waits for a language.
 * Edits move the existing decorations and recolour only the blocks they touch. When a block waits,
 * the view loads the rare grammars and then sends a marked transaction that colours everything
 * anew.
 */
import { getChangedRanges } from '@tiptap/core'
import { CodeBlock } from '@tiptap/extension-code-block'
import type { Node } from '@tiptap/pm/model'
import { Plugin, PluginKey } from '@tiptap/pm/state'
import { Decoration, DecorationSet } from '@tiptap/pm/view'
import { readSelection } from '../cursor'
import { colourCode, isRareLanguage, loadRareLanguages } from './codeColours'

/**
 * Offsets count from the start of the block's text, with `to` exclusive.
 */
interface Span {
  from: number
  to: number
  class: string
}

/** Blocks never change, so each is coloured once. */
const known = new WeakMap<Node, readonly Span[]>()

function readSpans(code: string, language: string): Span[] {
  const spans: Span[] = []
  let from = 0
  for (const { text, names } of colourCode(code, language)) {
    // Pieces without names only move the offset: in `let a = 1` the spans are 0 to 3 and 8 to 9.
    if (names.length > 0) spans.push({ from, to: from + text.length, class: names.join(' ') })
    from += text.length
  }
  return spans
}

interface Colours {
  set: DecorationSet
  /** A block has named a language that is not loaded yet. */
  isWaiting: boolean
}

/** Colours the code blocks of a part of the document anew. */
function colour({ set, isWaiting }: Colours, doc: Node, start: number, end: number): Colours {
  // Callers widen their range by one on each side, so it is clamped to the document.
  doc.nodesBetween(Math.max(0, start), Math.min(doc.content.size, end), (node, at) => {
    if (node.type.name !== 'codeBlock') return !node.isTextblock
    const language = String(node.attrs.language ?? '')
    // Nothing is remembered for a waiting block, or it would stay plain after loading.
    if (isRareLanguage(language)) isWaiting = true
    else if (!known.has(node)) known.set(node, readSpans(node.textContent, language))
    const spans = (known.get(node) ?? []).map(({ from, to, ...look }) =>
      Decoration.inline(at + 1 + from, at + 1 + to, look),
    )
    // The block's old colours go first, or they would pile up. The extra 1 above steps over its
    // opening.
    set = set.remove(set.find(at, at + node.nodeSize)).add(doc, spans)
    return false
  })
  return { set, isWaiting }
}

const colourAll = (doc: Node): Colours =>
  colour({ set: DecorationSet.empty, isWaiting: false }, doc, 0, doc.content.size)

const key = new PluginKey<Colours>('codeColours')

const colours = (): Plugin<Colours> =>
  new Plugin<Colours>({
    key,
    state: {
      init: (_, { doc }) => colourAll(doc),
      apply(tr, before) {
        // Blocks that waited haven't changed themselves, so the whole document is gone through.
        if (tr.getMeta(key)) return colourAll(tr.doc)
        if (!tr.docChanged) return before
        return getChangedRanges(tr).reduce(
          // a change at an edge may have joined two blocks
          (now, { newRange: { from, to } }) => colour(now, tr.doc, from - 1, to + 1),
          { ...before, set: before.set.map(tr.mapping, tr.doc) },
        )
      },
    },
    view(view) {
      let isAsked = false
      async function loadIfWaiting(): Promise<void> {
        // One attempt for each view: if loading fails, blocks still wait after the transaction
        // below, and without `isAsked` it would start again.
        if (isAsked || !key.getState(view.state)?.isWaiting) return
        isAsked = true
        await loadRareLanguages()
        if (view.isDestroyed) return
        readSelection(view)
        view.dispatch(view.state.tr.setMeta(key, 'loaded'))
      }
      void loadIfWaiting()
      // Asked at every update, since a rare language may be chosen later.
      return { update: () => void loadIfWaiting() }
    },
    props: { decorations: (state) => key.getState(state)?.set },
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
}).configure({ enableTabIndentation: true, tabSize: 2 })
