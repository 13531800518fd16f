import { type ReactNode, useState } from 'react'
import css from './turn.module.css'

const MOST_CHARACTERS = 2000
const MOST_LINES = 30

/** What is shown of a long question at first; undefined: all of it. */
export function headOf(text: string): string | undefined {
  const lines = text.slice(0, MOST_CHARACTERS).split('\n')
  if (text.length <= MOST_CHARACTERS && lines.length <= MOST_LINES) return undefined
  const head = lines
    .slice(0, MOST_LINES / 2)
    .join('\n')
    .slice(0, MOST_CHARACTERS / 4)
  // half of a character isn't one
  return `${head.replace(/[\uD800-\uDBFF]$/, '').trimEnd()}…`
}

interface FoldedTextProps {
  text: string
  draw?: (text: string) => ReactNode
}

/** A question may hold a whole document, which would push its answer out of sight and take long to draw. */
export function FoldedText({ text, draw = (shown) => shown }: FoldedTextProps) {
  const [isOpen, setOpen] = useState(false)
  const head = headOf(text)
  if (head === undefined) return draw(text)
  return (
    <>
      {draw(isOpen ? text : head)}
      <button type="button" className={css.unfold} aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
        {isOpen ? '收起' : `展开全部 ${text.length.toLocaleString('en')} 字`}
      </button>
    </>
  )
}
