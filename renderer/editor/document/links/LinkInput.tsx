import type { Editor, Range } from '@tiptap/core'
import { posToDOMRect } from '@tiptap/core'
import { Button } from 'antd'
import { type KeyboardEvent, useEffect, useEffectEvent, useRef, useState } from 'react'
import { editorMessage } from '../../service/editorMessage'
import { PASSAGE_GONE } from '../edits'
import { customHighlightsOf } from '../extensions/customTextHighlight'
import { run } from '../toolbar/run'
import { useFloating } from '../toolbar/useFloating'
import { isValidLinkUrl, withScheme } from './linkAddress'
import css from './links.module.css'

interface LinkInputProps {
  editor: Editor
  range: Range
  onClose: () => void
}

const HIGHLIGHT = 'link'

/** Undefined: the words are gone. */
const placeOf = ({ state }: Editor): Range | undefined => customHighlightsOf(state).find(({ id }) => id === HIGHLIGHT)

/** Asks for the address of a passage. */
export function LinkInput({ editor, range, onClose }: LinkInputProps) {
  const box = useRef<HTMLFormElement>(null)
  const [text, setText] = useState(() => String(editor.getAttributes('link').href ?? ''))
  const rect = (): DOMRect => {
    const { from, to } = placeOf(editor) ?? range
    return posToDOMRect(editor.view, from, to)
  }
  useFloating(box, rect, { within: editor.view.dom })
  // the selection isn't seen while the field has the focus, and moves along with what arrives before it
  useEffect(() => {
    editor.commands.setCustomTextHighlight({ ...range, id: HIGHLIGHT })
    return () => {
      if (!editor.isDestroyed) editor.commands.clearCustomTextHighlight(HIGHLIGHT)
    }
  }, [editor, range])
  const press = useEffectEvent(({ target }: Event) => {
    if (!box.current?.contains(target as Node)) onClose()
  })
  useEffect(() => {
    const handlePress = (event: Event): void => press(event)
    // by `pointerdown` the second press of a double click on what opened it would close it: see `guardSecondPress`
    document.addEventListener('mousedown', handlePress, true)
    return () => document.removeEventListener('mousedown', handlePress, true)
  }, [])

  const leave = (): void => {
    onClose()
    editor.view.focus()
  }
  const confirm = (): void => {
    const address = text.trim()
    if (!address) return void editorMessage.error('请输入网址')
    if (!isValidLinkUrl(address)) return void editorMessage.error('请输入有效的网址格式')
    const place = placeOf(editor)
    if (place) run(editor, (chain) => chain.setTextSelection(place).setLink({ href: withScheme(address) }))
    else editorMessage.error(PASSAGE_GONE)
    onClose()
  }
  const handleKey = (event: KeyboardEvent): void => {
    if (event.key !== 'Escape') return
    event.stopPropagation()
    leave()
  }
  return (
    <form
      ref={box}
      className={css.box}
      aria-label="链接地址"
      onKeyDown={handleKey}
      onSubmit={(event) => {
        event.preventDefault()
        confirm()
      }}
    >
      <input
        autoFocus
        aria-label="网址"
        placeholder="输入网址，如：example.com"
        value={text}
        onChange={({ target }) => setText(target.value)}
      />
      {/* as the form's own button it would keep Enter away while it is disabled */}
      <Button type="primary" size="small" disabled={!text.trim()} onClick={confirm}>
        确认
      </Button>
    </form>
  )
}
