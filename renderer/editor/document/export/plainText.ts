import { Extension } from '@tiptap/core'
import type { Fragment, Node, ResolvedPos } from '@tiptap/pm/model'
import { type EditorState, Plugin } from '@tiptap/pm/state'
import { indentLevel } from '../indentLevel'

/** What is selected, for programs that take plain text: points have their marks, cells a tab between them. */
export function selectedText({ selection }: EditorState): string {
  const { content } = selection.content()
  const blocks: Node[] = []
  content.descendants((node) => {
    if (node.isTextblock) blocks.push(node)
  })
  if (content.firstChild?.type.name === 'tableRow') return content.content.map(rowOf).join('\n')
  // of a word in a point or a cell, nothing else is meant
  return blocks.length === 1 ? lineOf(blocks[0]!) : textOf(content, selection.$from, 1)
}

const lineOf = (block: Node): string => block.textBetween(0, block.content.size, '\n', '\n')

/** @param $from where the selection begins, if that is within the first of these nodes; they have this depth there */
function textOf(nodes: Fragment, $from?: ResolvedPos, depth = 0): string {
  return nodes.content
    .map((node, index) => blockOf(node, index === 0 ? $from : undefined, depth))
    .filter((text) => text !== undefined)
    .join('\n\n')
}

function blockOf(node: Node, $from: ResolvedPos | undefined, depth: number): string | undefined {
  if (node.isTextblock) return lineOf(node)
  if (node.isLeaf) return undefined
  const { name } = node.type
  if (name === 'table') return node.children.map(rowOf).join('\n')
  if (name !== 'bulletList' && name !== 'orderedList') return textOf(node.content, $from, depth + 1)
  const first = Number(node.attrs.start ?? 1) + ($from?.index(depth) ?? 0)
  return node.children
    .map((item, index) => {
      const mark = name === 'bulletList' ? '- ' : `${first + index}. `
      const text = textOf(item.content, index === 0 ? $from : undefined, depth + 2)
      const space = '  '.repeat(indentLevel(item))
      return space + mark + text.replace(/\n+/g, `\n${space}${' '.repeat(mark.length)}`)
    })
    .join('\n')
}

const rowOf = (row: Node): string =>
  row.children
    .flatMap((cell) => {
      const text = textOf(cell.content).replace(/\s+/g, ' ')
      return [text, ...Array<string>(Number(cell.attrs.colspan ?? 1) - 1).fill('')]
    })
    .join('\t')

/** For what is copied by key or dragged. */
export const plainText = Extension.create({
  name: 'plainText',
  addProseMirrorPlugins: () => [
    new Plugin({
      props: {
        // a picture that is dragged needn't be selected
        clipboardTextSerializer: (slice, { state }) => (slice.eq(state.selection.content()) ? selectedText(state) : ''),
      },
    }),
  ],
})
