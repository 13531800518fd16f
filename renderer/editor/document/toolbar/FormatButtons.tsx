/*
 * Draws the formatting tools: a row of mark buttons, a menu of text styles and lists, and a menu
 * of alignment and indentation. Marks and choices are tables, each entry pairing a command with a
 * title and, for choices, a test of whether it is active. The editor's state comes in through
 * useEditorValue, and every press goes out through run(), which focuses the text before it runs
 * the command.
 */
import type { ChainedCommands, Editor } from '@tiptap/core'
import type { IconName } from '../../../shell/ui/marks/Icon'
import { indentState } from '../extensions/blockIndent'
import { useEditorValue } from '../useEditorValue'
import { run } from './run'
import css from './toolbar.module.css'
import { type ButtonSize, ToolbarButton } from './ToolbarButton'
import { ToolbarMenu } from './ToolbarMenu'

export interface ToolProps {
  editor: Editor
  buttonSize?: ButtonSize
}

/**
 * Adds commands to a chain and returns it; run() is what executes the chain.
 */
type Run = (chain: ChainedCommands) => ChainedCommands

const MARKS: [name: string, title: string, icon: IconName][] = [
  ['bold', '加粗', 'bold'],
  ['strike', '删除线', 'strike'],
  ['italic', '斜体', 'italic'],
  ['underline', '下划线', 'underline'],
]

export function MarkButtons({ editor, buttonSize }: ToolProps) {
  // The record is built anew at every read, but useEditorValue compares plain objects by their
  // fields, so typing redraws nothing until a mark switches on or off.
  const active = useEditorValue(editor, () => Object.fromEntries(MARKS.map(([name]) => [name, editor.isActive(name)])))
  return MARKS.map(([name, title, icon]) => (
    <ToolbarButton
      key={name}
      icon={icon}
      title={title}
      buttonSize={buttonSize}
      isActive={active[name]}
      onClick={() => run(editor, (chain) => chain.toggleMark(name))}
    />
  ))
}

interface Choice {
  title: string
  /** A letter in place of an icon. */
  sign?: string
  icon?: IconName
  change: Run
  isActive: (editor: Editor) => boolean
}

/**
 * For level 2 this gives the sign "H2" and no icon.
 */
const heading = (level: 1 | 2 | 3 | 4, title: string): Choice => ({
  title,
  sign: `H${level}`,
  // Choosing the level that is already active turns the heading back into a paragraph.
  change: (chain) => chain.toggleHeading({ level }),
  isActive: (editor) => editor.isActive('heading', { level }),
})
const STYLES: Choice[] = [
  {
    title: '正文',
    icon: 'text',
    change: (chain) => chain.setParagraph(),
    isActive: (editor) => editor.isActive('paragraph') && !editor.isActive('heading'),
  },
  heading(1, '一级标题'),
  heading(2, '二级标题'),
  heading(3, '三级标题'),
  heading(4, '四级标题'),
]
const LISTS: Choice[] = [
  {
    title: '无序列表',
    icon: 'bulletList',
    change: (chain) => chain.toggleBulletList(),
    isActive: (editor) => editor.isActive('bulletList'),
  },
  {
    title: '有序列表',
    icon: 'numberedList',
    change: (chain) => chain.toggleOrderedList(),
    isActive: (editor) => editor.isActive('orderedList'),
  },
]

const align = (value: string, title: string, icon: IconName): Choice => ({
  title,
  icon,
  change: (chain) => chain.setTextAlign(value),
  // Given attributes without a node type, isActive looks for them on whatever node is selected, so
  // paragraphs and headings are both covered.
  isActive: (editor) => editor.isActive({ textAlign: value }),
})
const ALIGNMENTS = [
  align('left', '左对齐', 'alignLeft'),
  align('center', '居中对齐', 'alignCenter'),
  align('right', '右对齐', 'alignRight'),
  align('justify', '两端对齐', 'alignJustify'),
]

/**
 * Undefined for a choice without a sign, which leaves the button to its icon.
 */
const signOf = ({ sign }: Choice) => sign && <b className={css.sign}>{sign}</b>

/**
 * The active state is read while drawing, without a subscription. That is enough because
 * ToolbarMenu mounts its rows anew each time it opens.
 */
const ChoiceRows = ({ editor, choices }: { editor: Editor; choices: readonly Choice[] }) =>
  choices.map((choice) => (
    <ToolbarButton
      key={choice.title}
      toolType="node"
      title={choice.title}
      icon={choice.icon}
      isActive={choice.isActive(editor)}
      onClick={() => run(editor, choice.change)}
    >
      {signOf(choice)}
    </ToolbarButton>
  ))

export function TextStyleDropdown({ editor, buttonSize }: ToolProps) {
  // The first active entry wins, and the styles are tried before the lists. If none is active, the
  // button shows 正文.
  const chosen = useEditorValue(
    editor,
    () => [...STYLES, ...LISTS].find(({ isActive }) => isActive(editor)) ?? STYLES[0]!,
  )
  return (
    <ToolbarMenu title="选择文本样式" buttonSize={buttonSize} icon={chosen.icon} sign={signOf(chosen)}>
      <ChoiceRows editor={editor} choices={STYLES} />
      <hr />
      <ChoiceRows editor={editor} choices={LISTS} />
    </ToolbarMenu>
  )
}

export function AlignIndentDropdown({ editor, buttonSize }: ToolProps) {
  // Text without an alignment of its own matches none of the four, and the button then shows the
  // left one.
  const chosen = useEditorValue(editor, () => ALIGNMENTS.find(({ isActive }) => isActive(editor)) ?? ALIGNMENTS[0]!)
  // Kept in a hook of its own: comparison goes one level deep, so flags nested in a record with
  // the alignment would look new at every read.
  const { canIndent, canOutdent } = useEditorValue(editor, ({ state }) => indentState(state))
  return (
    <ToolbarMenu title="选择文本对齐和缩进" buttonSize={buttonSize} icon={chosen.icon}>
      <ChoiceRows editor={editor} choices={ALIGNMENTS} />
      <hr />
      <ToolbarButton
        toolType="node"
        icon="indent"
        title="增加缩进"
        disabled={!canIndent}
        onClick={() => run(editor, (chain) => chain.indent())}
      />
      <ToolbarButton
        toolType="node"
        icon="outdent"
        title="减少缩进"
        disabled={!canOutdent}
        onClick={() => run(editor, (chain) => chain.outdent())}
      />
    </ToolbarMenu>
  )
}
