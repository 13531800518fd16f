/*
 * Keeps one range of text marked while the focus is elsewhere, as a decoration that leaves the
 * document alone. The commands only attach a message to the transaction; the plugin's state takes
 * it up, moves the range along with later edits and decides when it ends, and the decoration is
 * drawn from that state. Until its release the mark outlasts a mere cursor; afterwards it stays
 * only as long as the selection matches it.
 */
import { Extension } from '@tiptap/core'
import { Plugin, PluginKey, TextSelection } from '@tiptap/pm/state'
import { Decoration, DecorationSet } from '@tiptap/pm/view'

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    textSelectionHighlight: {
      /** Marks the selected text, so that it is seen while the focus is elsewhere. */
      setTextSelectionHighlight: () => ReturnType
      /** Whatever was done with the text is over: the mark shows what is selected, and goes with the selection. */
      releaseTextSelectionHighlight: () => ReturnType
      clearTextSelectionHighlight: () => ReturnType
    }
  }
}

interface Range {
  from: number
  to: number
  isReleased?: boolean
}
/**
 * Names the commands' messages as well as the plugin's state.
 */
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
        // Without `dispatch` the command is only asked whether it could run, and must not touch
        // the browser's selection.
        if (dispatch) {
          tr.setMeta(key, { from: selection.from, to: selection.to })
          view.dom.ownerDocument.getSelection()?.removeAllRanges()
        }
        return true
      },
    releaseTextSelectionHighlight:
      () =>
      ({ tr }) => {
        tr.setMeta(key, 'release')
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
            const change = transaction.getMeta(key) as Range | 'release' | 'clear' | undefined
            if (change && change !== 'release') return change === 'clear' ? null : change
            if (!range) return null
            const { selection, mapping } = transaction
            const isReleased = range.isReleased || change === 'release'
            // typing at its edges doesn't make it longer
            const moved = { from: mapping.map(range.from, 1), to: mapping.map(range.to, -1), isReleased }
            // Before the release, only another selection with text in it ends the mark. After it,
            // a cursor does so too, even in the releasing transaction itself. A selected node or
            // table cells don't end it.
            const isElsewhere =
              (transaction.selectionSet || isReleased) &&
              selection instanceof TextSelection &&
              (!selection.empty || isReleased) &&
              (selection.from !== moved.from || selection.to !== moved.to)
            // Once all of its text is deleted, the ends meet and the mark is dropped.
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
