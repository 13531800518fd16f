/*
 * Puts the editor's own DOM node into the page and shows either the bubble menu and link card or,
 * while a range is held, the link input; both of the former hand over that range through one
 * callback.
 */
import type { Editor, Range } from '@tiptap/core'
import { useLayoutEffect, useRef, useState } from 'react'
import { LinkHoverCard } from './links/LinkHoverCard'
import { LinkInput } from './links/LinkInput'
import { BubbleMenu } from './toolbar/BubbleMenu'

/** The text, and what floats over it. */
export function EditorBody({ editor }: { editor: Editor }) {
  const place = useRef<HTMLDivElement>(null)
  const [linked, setLinked] = useState<Range | null>(null)
  useLayoutEffect(() => {
    // The layout effect runs before the browser paints, and append moves the node itself, not a
    // copy.
    place.current?.append(editor.view.dom)
  }, [editor])
  const editLink = (range: Range): void => {
    editor.commands.setTextSelection(range)
    setLinked(range)
  }
  return (
    <>
      <div ref={place} />
      {linked ? (
        <LinkInput editor={editor} range={linked} onClose={() => setLinked(null)} />
      ) : (
        <>
          <BubbleMenu editor={editor} onEditLink={editLink} />
          <LinkHoverCard editor={editor} onEdit={editLink} />
        </>
      )}
    </>
  )
}
