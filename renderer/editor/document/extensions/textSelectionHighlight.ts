import { Extension } from '@tiptap/core'
import { Plugin, PluginKey, TextSelection } from '@tiptap/pm/state'
import { Decoration, DecorationSet } from '@tiptap/pm/view'

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    textSelectionHighlight: {
      /** Marks the selected text, so that it is seen while the focus is elsewhere. */
      setTextSelectionHighlight: () => ReturnType
      clearTextSelectionHighlight: () => ReturnType
    }
  }
}

interface Range {
  from: number
  to: number
}
const key = new PluginKey<Range | null>('textSelectionHighlight')

/** Drawn over the text, never part of it. */
export const textSelectionHighlight = Extension.create<{ className: string }>({
  name: 'textSelectionHighlight',
  addOptions: () => ({ className: 'selection-highlight' }),
  addCommands: () => ({
    setTextSelectionHighlight:
      () =>
      ({ state: { selection }, tr, dispatch, view }) => {
        if (!(selection instanceof TextSelection) || selection.empty) return false
        if (dispatch) {
          tr.setMeta(key, { from: selection.from, to: selection.to })
          view.dom.ownerDocument.getSelection()?.removeAllRanges()
        }
        return true
      },
    clearTextSelectionHighlight:
      () =>
      ({ tr }) => {
        tr.setMeta(key, 'clear')
        return true
      },
  }),
  addProseMirrorPlugins() {
    const { className } = this.options
    return [
      new Plugin<Range | null>({
        key,
        state: {
          init: () => null,
          apply(transaction, range) {
            const change = transaction.getMeta(key) as Range | 'clear' | undefined
            if (change) return change === 'clear' ? null : change
            if (!range) return null
            const { selection, mapping } = transaction
            // typing at its edges doesn't make it longer
            const moved = { from: mapping.map(range.from, 1), to: mapping.map(range.to, -1) }
            const isElsewhere =
              transaction.selectionSet &&
              selection instanceof TextSelection &&
              !selection.empty &&
              (selection.from !== moved.from || selection.to !== moved.to)
            return isElsewhere || moved.from >= moved.to ? null : moved
          },
        },
        props: {
          decorations(state) {
            const range = key.getState(state)
            return (
              range && DecorationSet.create(state.doc, [Decoration.inline(range.from, range.to, { class: className })])
            )
          },
        },
      }),
    ]
  },
})
