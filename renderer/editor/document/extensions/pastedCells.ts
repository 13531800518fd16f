import { Extension } from '@tiptap/core'
import { Plugin, Selection } from '@tiptap/pm/state'
import { CellSelection, handlePaste } from '@tiptap/pm/tables'

/** Cells that were pasted into a table would stay selected, and the next letter would take the place of them all. */
export const pastedCells = Extension.create({
  name: 'pastedCells',
  addProseMirrorPlugins: () => [
    new Plugin({
      props: {
        handlePaste(view, event, slice) {
          if (!handlePaste(view, event, slice)) return false
          const { selection, schema, tr } = view.state
          if (!(selection instanceof CellSelection)) return true
          const { pos, nodeAfter: cell } = selection.$headCell
          const end = pos + cell!.nodeSize - 1
          // behind a picture there is no text
          if (cell!.lastChild!.isLeaf) tr.insert(end, schema.nodes.paragraph!.create())
          view.dispatch(tr.setSelection(Selection.near(tr.doc.resolve(tr.mapping.map(end)), -1)))
          return true
        },
      },
    }),
  ],
})
