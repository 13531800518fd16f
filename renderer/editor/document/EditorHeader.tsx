/*
 * Renders the title field and a line with time and length, both fed from the context that belongs
 * to the editor instance. Typing writes the title back into that context, from where it returns as
 * the field's value. Line breaks are kept out on three ways: typed, pasted and by Enter, which
 * moves on to the text instead.
 */
import type { Editor } from '@tiptap/core'
import { type ChangeEvent, type ClipboardEvent, useMemo } from 'react'
import type { EditorDesc } from '../records'
import { focusOn } from './cursor'
import { toOneLine } from './DocumentSheet'
import css from './EditorPage.module.css'
import { formatTime } from './formatTime'
import { contextOf } from './instanceContext'
import { useInstanceContext } from './useEditorValue'

/** Title, time and length of the document. */
export function EditorHeader({ editor, className = '' }: { editor: Editor; className?: string }) {
  // Without a setting the title is shown, as only an explicit false hides it; the description also
  // needs its record to exist.
  const { editorTitle, editorDesc } = useInstanceContext(editor)
  return (
    <header className={`${css.header} ${className}`}>
      {editorTitle?.show !== false && <EditorTitleInput editor={editor} />}
      {editorDesc && editorDesc.show !== false && <EditorDescription editor={editor} desc={editorDesc} />}
    </header>
  )
}

function EditorTitleInput({ editor }: { editor: Editor }) {
  const { editorTitle } = useInstanceContext(editor)
  const { value = '', placeholder = '请输入文档标题...', disabled, className = '' } = editorTitle ?? {}
  const handleChange = ({ target }: ChangeEvent<HTMLTextAreaElement>): void => {
    // Catches line breaks that come in by other ways than Enter or a paste handled below.
    const text = target.value.replaceAll('\n', ' ')
    // The other title settings, such as the placeholder, are spread in first, or they would be
    // lost with each key.
    contextOf(editor).set({ editorTitle: { ...editorTitle, value: text } })
  }
  return (
    <textarea
      className={`${css.title} ${className}`}
      aria-label="标题"
      rows={1}
      value={value}
      placeholder={placeholder}
      readOnly={disabled}
      onChange={handleChange}
      onPaste={pasteAsLine}
      onKeyDown={(event) => {
        // An Enter that confirms a word in an input method belongs to that input, so it must not
        // move the cursor away.
        if (event.key !== 'Enter' || event.nativeEvent.isComposing) return
        event.preventDefault()
        focusOn(editor, 'start')
      }}
    />
  )
}

/** Changed afterwards, the title would lose its cursor and its steps back. */
function pasteAsLine(event: ClipboardEvent): void {
  // A paste without line breaks is left to the browser. Otherwise the joined line is inserted as
  // if typed, which keeps the browser's undo steps and reaches the change handler as usual.
  const text = event.clipboardData.getData('text/plain')
  if (!/[\r\n]/.test(text)) return
  event.preventDefault()
  document.execCommand('insertText', false, toOneLine(text.trim()))
}

/** Follows loads and saves, not every key. */
function EditorDescription({ editor, desc }: { editor: Editor; desc: EditorDesc }) {
  // The editor stays the same object while its text changes, so the count is taken anew when a new
  // description record arrives. Whitespace doesn't count: "a b" has length 2. The update time goes
  // before the creation time, and a missing time or a count of 0 drops out together with its
  // separator.
  const text = useMemo(() => {
    const { createdAt, uploadTime } = desc
    const count = editor.getText().replace(/\s/g, '').length
    const time =
      (uploadTime && `更新时间：${formatTime(uploadTime)}`) || (createdAt && `创建时间：${formatTime(createdAt)}`)
    return [time, count > 0 && `字数 ${count}`].filter(Boolean).join(' | ')
  }, [editor, desc])
  return <p className={`${css.description} ${desc.className ?? ''}`}>{text}</p>
}
