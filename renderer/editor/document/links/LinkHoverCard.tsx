/*
 * Shows a card with a link's address and buttons to edit or remove the link. Listeners on the
 * editor's DOM keep the hovered anchor in state, and the card is placed beside it. The document is
 * consulted only when a button is pressed: the anchor is then turned into a range for `onEdit` or
 * the unlink command.
 */
import { type Editor, getMarkRange, type Range } from '@tiptap/core'
import { useEffect, useRef, useState } from 'react'
import { run } from '../toolbar/run'
import { ToolbarButton } from '../toolbar/ToolbarButton'
import { useFloating } from '../toolbar/useFloating'
import css from './links.module.css'

interface LinkHoverCardProps {
  editor: Editor
  /** The address is to be changed. */
  onEdit: (range: Range) => void
}

/** Shows where a link leads while the pointer rests on it. */
export function LinkHoverCard({ editor, onEdit }: LinkHoverCardProps) {
  const [link, setLink] = useState<HTMLAnchorElement | null>(null)
  useEffect(() => {
    const text = editor.view.dom
    // The pointer is often over an element inside the link, such as bold text.
    const linkAt = (target: EventTarget | null): HTMLAnchorElement | null =>
      target instanceof Element ? target.closest('a[href]') : null
    const enter = ({ target }: Event): void => {
      if (linkAt(target)) setLink(linkAt(target))
    }
    // Moving onto the card keeps it open, and its own `onPointerLeave` closes it later. A move to
    // another link is left to `enter`.
    const leave = ({ target, relatedTarget }: PointerEvent): void => {
      const isOnCard = relatedTarget instanceof Element && relatedTarget.closest('[data-link-hover-card]')
      if (linkAt(target) && !isOnCard && !linkAt(relatedTarget)) setLink(null)
    }
    const close = (): void => setLink(null)
    text.addEventListener('pointerover', enter)
    text.addEventListener('pointerout', leave)
    text.addEventListener('keydown', close)
    return () => {
      text.removeEventListener('pointerover', enter)
      text.removeEventListener('pointerout', leave)
      text.removeEventListener('keydown', close)
    }
  }, [editor])
  // An edit can make the editor replace the anchor, and a detached one has no place to show a card
  // at. The key gives a link with another address a fresh card.
  return (
    link?.isConnected && (
      <Card key={link.href} editor={editor} link={link} onEdit={onEdit} onClose={() => setLink(null)} />
    )
  )
}

function Card({
  editor,
  link,
  onEdit,
  onClose,
}: LinkHoverCardProps & { link: HTMLAnchorElement; onClose: () => void }) {
  const box = useRef<HTMLDivElement>(null)
  useFloating(box, link, { within: editor.view.dom })
  // Finds the range at the press, since the text may have changed since the card opened. In a
  // read-only editor the card just closes.
  const change = (act: (range: Range) => void): void => {
    const range = rangeOf(editor, link)
    onClose()
    if (range && editor.isEditable) act(range)
  }
  return (
    <div ref={box} className={css.box} data-link-hover-card onPointerLeave={onClose}>
      <span className={css.address}>{link.getAttribute('href')}</span>
      <ToolbarButton icon="edit" title="编辑链接" buttonSize="xxs" onClick={() => change(onEdit)} />
      <ToolbarButton
        icon="unlink"
        title="取消链接"
        buttonSize="xxs"
        onClick={() => change((range) => run(editor, (chain) => chain.setTextSelection(range).unsetLink()))}
      />
    </div>
  )
}

/** The text of a link, also where it is partly bold. */
function rangeOf({ state, view, schema }: Editor, link: Element): Range | null {
  // Starts from the beginning of the anchor's content. `getMarkRange` then spans the neighbouring
  // text with the same link mark, and null makes `change` do nothing.
  const place = state.doc.resolve(view.posAtDOM(link, 0))
  return getMarkRange(place, schema.marks.link!) ?? null
}
