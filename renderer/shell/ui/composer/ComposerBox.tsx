import { type ClipboardEvent, type DragEvent, type MouseEvent, type ReactNode, useEffect, useRef } from 'react'
import { takeFocus } from '../../utilities/takeFocus'
import { watchSight } from '../../utilities/watchSight'
import css from './ComposerBox.module.css'

interface ComposerBoxProps {
  /** Over the text: files, a quotation, skills. */
  chips?: ReactNode
  /** Where one types: a `ComposerInput`, or an editable field of one's own that has `useQuestionKeys`. */
  children: ReactNode
  /** Under the text, from the left. */
  tools?: ReactNode
  /** From the right; the last one sends. */
  actions: ReactNode
  below?: ReactNode
  /** As soon as the answer has ended, the next question can be typed. */
  isAnswering?: boolean
  /** Pasted or dropped. */
  onFiles?: (files: File[]) => void
  /** False: what is dropped here goes to the page around it. */
  takesDrops?: boolean
  /** Its window is the box: it needs no frame. */
  isFrameless?: boolean
}

/** The box in which a question is put together. Wherever it is pressed, one can type. */
export function ComposerBox(props: ComposerBoxProps) {
  const { chips, children, tools, actions, below, isAnswering = false, onFiles, takesDrops = true, isFrameless } = props
  const box = useRef<HTMLDivElement>(null)
  const field = (): HTMLElement | null => box.current?.querySelector('textarea, [contenteditable="true"]') ?? null

  useEffect(() => {
    const element = field()
    if (element && !isAnswering) takeFocus(element)
  }, [isAnswering])
  useEffect(
    // back from another page of the desk
    () =>
      watchSight(box.current!, ({ isIntersecting }) => {
        const element = field()
        if (element && isIntersecting) takeFocus(element)
      }),
    [],
  )

  const handleMouseDown = (event: MouseEvent): void => {
    // menus and dialogs of the box lie elsewhere in the page
    if (!(event.target instanceof Element) || !box.current?.contains(event.target)) return
    if (event.target.closest('button, textarea, input, a, [contenteditable="true"]')) return
    event.preventDefault()
    field()?.focus()
  }
  /** A button that took itself away, such as that of a removed file, leaves the focus nowhere. */
  const handleClick = (): void => {
    setTimeout(() => document.activeElement === document.body && field()?.focus())
  }
  const handlePaste = (event: ClipboardEvent): void => {
    const files = [...event.clipboardData.files]
    if (!onFiles || files.length === 0 || isOfCells(files, event.clipboardData.types)) return
    event.preventDefault()
    onFiles(files)
  }
  const handleDrop = (event: DragEvent): void => {
    const files = [...event.dataTransfer.files]
    if (!onFiles || !takesDrops || files.length === 0) return
    event.preventDefault()
    event.stopPropagation()
    onFiles(files)
  }
  return (
    <div
      ref={box}
      className={isFrameless ? css.plain : css.box}
      data-takes-files={onFiles && takesDrops ? '' : undefined}
      onMouseDown={handleMouseDown}
      onClick={handleClick}
      onPaste={handlePaste}
      onDrop={handleDrop}
    >
      {chips}
      {children}
      <div className={css.toolbar}>
        {tools}
        <span className={css.spacer} />
        {actions}
      </div>
      {below}
    </div>
  )
}

/** Spreadsheets copy their cells as text, with a picture of them beside it. */
const isOfCells = ([file, ...others]: File[], types: readonly string[]): boolean =>
  others.length === 0 && file!.type.startsWith('image/') && types.includes('text/plain') && types.includes('text/html')
