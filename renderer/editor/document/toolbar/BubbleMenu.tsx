/*
 * Shows a bar of tools beside selected text or a selected picture. The outer component derives
 * from the editor's state what is selected, and draws nothing while the pointer is down in the
 * text or when this very selection was dismissed. The inner one places the bar and listens for
 * whatever dismisses it: a press or focus elsewhere, or Escape. It reports that upwards, where the
 * dismissed selection is remembered until another one takes its place.
 */
import { type Editor, isNodeSelection, posToDOMRect, type Range } from '@tiptap/core'
import { type KeyboardEvent, useEffect, useRef, useState } from 'react'
import { SelectionAIMenu } from '../ai/AIMenus'
import { useEditorAI } from '../ai/EditorAIProvider'
import { getSelectedText } from '../edits'
import { CopySelectionButton } from '../export/CopyButtons'
import { isImage } from '../extensions/imageContext'
import { ImageTools } from '../images/ImageTools'
import { useEditorValue } from '../useEditorValue'
import { BackgroundColorPicker, FontColorPicker } from './ColorPickers'
import { AlignIndentDropdown, MarkButtons, TextStyleDropdown } from './FormatButtons'
import { LinkButton } from './LinkButton'
import css from './toolbar.module.css'
import { Separator } from './ToolbarButton'
import { useFloating } from './useFloating'

interface BubbleMenuProps {
  editor: Editor
  onEditLink: (range: Range) => void
}

/** What can be done with the selected text or picture, beside it. */
export function BubbleMenu({ editor, onEditLink }: BubbleMenuProps) {
  const { kind, from, to } = useEditorValue(editor, () => {
    const { selection } = editor.state
    const isPicture = isNodeSelection(selection) && isImage(selection.node)
    const hasText = Boolean(getSelectedText(editor)?.trim())
    // A picture goes before text, and a selection of nothing but white space counts as none.
    const kind = isPicture ? 'image' : hasText ? 'text' : ''
    // without a bar, nothing is drawn as the cursor moves
    return kind && editor.isEditable ? { kind, from: selection.from, to: selection.to } : { kind: '', from: 0, to: 0 }
  })
  const isPressed = usePressed(editor)
  // Holds the dismissed selection as a key such as "text 5 9". Stretched by one character it
  // becomes "text 5 10", no longer matches, and the bar is back.
  const [closed, setClosed] = useState('')
  const selected = `${kind} ${from} ${to}`
  // Setting state while rendering makes React render again at once; the check of closed keeps that
  // from going round for ever.
  if (!kind && closed) setClosed('') // the same passage may be selected again
  if (!kind || isPressed || closed === selected) return null
  // The key gives a picture and a text each a bar of their own, so no state is carried from one to
  // the other.
  return (
    <Bar
      key={kind}
      editor={editor}
      kind={kind}
      selected={selected}
      onEditLink={onEditLink}
      onClose={() => setClosed(selected)}
    />
  )
}

interface BarProps extends BubbleMenuProps {
  kind: string
  selected: string
  onClose: () => void
}

function Bar({ editor, kind, selected, onEditLink, onClose }: BarProps) {
  const bar = useRef<HTMLDivElement>(null)
  // Decides about the separator alone; the menu before it is rendered in either case.
  const hasAssistant = useEditorAI() !== undefined
  // Reads the selection when called, not when rendered. A picture is measured by its own element;
  // text, or a picture without an element, by the positions of its ends.
  const rect = (): DOMRect => {
    const { from, to } = editor.state.selection
    const node = kind === 'image' && editor.view.nodeDOM(from)
    return node instanceof Element ? node.getBoundingClientRect() : posToDOMRect(editor.view, from, to)
  }
  useFloating(bar, rect, { placement: 'top', within: editor.view.dom, changes: selected })
  // onClose carries the selection it dismisses, so the listeners are renewed along with it. An old
  // one would dismiss the selection before, and the bar would stay.
  useEffect(() => {
    const text = editor.view.dom
    // pressed elsewhere, or typing elsewhere
    const leave = ({ target }: Event): void => {
      if (target instanceof Node && !text.contains(target) && !bar.current?.contains(target)) onClose()
    }
    // by key into the bar, and by key away
    const handleKey = (event: globalThis.KeyboardEvent): void => {
      if (event.key === 'Escape') onClose()
      else if (event.altKey && event.key === 'F10') bar.current?.querySelector('button')?.focus()
      else return
      // Reached by the two keys handled above; others go on to the editor untouched. Listening in
      // the capture phase gets ahead of the editor's own handling.
      event.preventDefault()
      event.stopPropagation()
    }
    // In the capture phase this also sees presses whose propagation is stopped further down.
    document.addEventListener('pointerdown', leave, true)
    document.addEventListener('focusin', leave, true)
    text.addEventListener('keydown', handleKey, true)
    return () => {
      document.removeEventListener('pointerdown', leave, true)
      document.removeEventListener('focusin', leave, true)
      text.removeEventListener('keydown', handleKey, true)
    }
  }, [editor, onClose])
  const handleKey = (event: KeyboardEvent): void => {
    if (event.key !== 'Escape') return
    event.stopPropagation()
    onClose()
    // The focused button goes away with the bar, so the focus is given back to the text and typing
    // can go on.
    editor.view.focus()
  }
  const tool = { editor, buttonSize: 'xxs' } as const
  return (
    <div ref={bar} role="toolbar" aria-label="所选内容" className={css.bubble} onKeyDown={handleKey}>
      {kind === 'image' ? (
        <ImageTools {...tool} />
      ) : (
        <>
          <SelectionAIMenu {...tool} />
          {hasAssistant && <Separator />}
          <TextStyleDropdown {...tool} />
          <AlignIndentDropdown {...tool} />
          <MarkButtons {...tool} />
          <FontColorPicker {...tool} />
          <BackgroundColorPicker {...tool} />
          <LinkButton {...tool} onEdit={onEditLink} />
          <Separator />
          <CopySelectionButton {...tool} />
        </>
      )}
    </div>
  )
}

/** While somebody drags over the text, a bar would be in the way. */
function usePressed(editor: Editor): boolean {
  const [isPressed, setPressed] = useState(false)
  useEffect(() => {
    const text = editor.view.dom
    const press = (): void => setPressed(true)
    const release = (): void => setPressed(false)
    text.addEventListener('pointerdown', press)
    // A drag begun in the text may end anywhere, so the release is awaited on the window.
    window.addEventListener('pointerup', release)
    // When the browser takes the press over, to drag or scroll, no pointerup follows; without this
    // the bar would stay hidden.
    window.addEventListener('pointercancel', release)
    window.addEventListener('dragend', release)
    return () => {
      text.removeEventListener('pointerdown', press)
      window.removeEventListener('pointerup', release)
      window.removeEventListener('pointercancel', release)
      window.removeEventListener('dragend', release)
    }
  }, [editor])
  return isPressed
}
