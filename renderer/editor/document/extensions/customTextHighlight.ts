/*
 * Keeps named highlights in plugin state and draws them as decorations, so the document itself
 * stays unchanged. Commands don't touch the state directly: they put a function into the
 * transaction's meta, and `apply` runs it on the current highlights. Before that, `apply` moves
 * the highlights along with any edit.
 */
import { Extension } from '@tiptap/core'
import { Plugin, PluginKey } from '@tiptap/pm/state'
import { Decoration, DecorationSet } from '@tiptap/pm/view'

interface CustomHighlight {
  id: string
  from: number
  to: number
  className: string
}

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    customTextHighlight: {
      setCustomTextHighlight: (highlight: Partial<CustomHighlight> & { from: number; to: number }) => ReturnType
      clearCustomTextHighlight: (id: string) => ReturnType
      clearAllCustomTextHighlight: () => ReturnType
    }
  }
}

/**
 * Read-only, because each state keeps its own map; changes build a new one.
 */
type Highlights = ReadonlyMap<string, CustomHighlight>
const key = new PluginKey<Highlights>('customTextHighlight')

/** Highlights with a name each. They move along with the text and aren't part of it. */
export const customTextHighlight = Extension.create<{ defaultClassName: string }>({
  name: 'customTextHighlight',
  addOptions: () => ({ defaultClassName: 'custom-highlight' }),
  addCommands() {
    const { defaultClassName } = this.options
    const change =
      (next: (old: Highlights) => Highlights) =>
      ({ tr }: { tr: { setMeta: (name: PluginKey, value: unknown) => unknown } }): boolean => {
        tr.setMeta(key, next)
        return true
      }
    return {
      setCustomTextHighlight:
        ({ from, to, className = defaultClassName, id = `highlight-${crypto.randomUUID()}` }) =>
        (props) => {
          // Empty, reversed or outlying ranges are refused.
          if (!(0 <= from && from < to && to <= props.state.doc.content.size)) return false
          // An id that is already in use has its highlight replaced.
          return change((old) => new Map(old).set(id, { id, from, to, className }))(props)
        },
      // Succeeds for an unknown id, too, and then removes nothing.
      clearCustomTextHighlight: (id) => change((old) => new Map([...old].filter(([one]) => one !== id))),
      clearAllCustomTextHighlight: () => change(() => new Map()),
    }
  },
  addKeyboardShortcuts() {
    return { 'Mod-Shift-h': () => this.editor.commands.clearAllCustomTextHighlight() }
  },
  addProseMirrorPlugins: () => [
    new Plugin<Highlights>({
      key,
      state: {
        init: () => new Map(),
        apply(transaction, old) {
          const change = transaction.getMeta(key) as ((old: Highlights) => Highlights) | undefined
          if (!transaction.docChanged || old.size === 0) return change ? change(old) : old
          const moved = new Map<string, CustomHighlight>()
          for (const [id, highlight] of old) {
            // Text typed at either edge stays outside: with 5 to 8, two characters inserted at 5
            // give 7 to 10, and at 8 they change nothing.
            const [from, to] = [transaction.mapping.map(highlight.from, 1), transaction.mapping.map(highlight.to, -1)]
            // Once all its text is deleted, the ends meet and the highlight is dropped.
            if (from < to) moved.set(id, { ...highlight, from, to })
          }
          // The change runs after the move, so a highlight added by this transaction isn't shifted
          // by it.
          return change ? change(moved) : moved
        },
      },
      props: {
        decorations(state) {
          const highlights = key.getState(state)
          if (!highlights?.size) return null
          return DecorationSet.create(
            state.doc,
            [...highlights.values()].map(({ id, from, to, className }) =>
              Decoration.inline(from, to, { class: className, 'data-highlight-id': id }),
            ),
          )
        },
      },
    }),
  ],
})

/**
 * Gives an empty list when the plugin isn't part of the state.
 */
export const customHighlightsOf = (state: Parameters<typeof key.getState>[0]): CustomHighlight[] => [
  ...(key.getState(state)?.values() ?? []),
]
