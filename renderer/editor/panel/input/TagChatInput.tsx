/*
 * Puts the draft's own editor element into the page and opens a panel of options when a chip for
 * style or shape is clicked. The choice goes to the draft, which swaps the chip, and the focus
 * returns to the field.
 */
import { type MouseEvent, useLayoutEffect, useRef, useState } from 'react'
import { useStore } from 'zustand'
import { AnchoredPanel } from '../../../shell/ui/floating/AnchoredPanel'
import { useQuestionKeys } from '../../../shell/ui/composer/useQuestionKeys'
import { focusOn } from '../../document/cursor'
import { ImageOptions } from './ImageOptions'
import type { QuestionDraft } from './QuestionDraft'
import css from './ChatInput.module.css'
import type { TagData } from './TagNode'

interface Picker {
  type: TagData['type']
  anchor: HTMLElement
}

/** The field of the question; its chips for style and shape can be pressed. */
export function TagChatInput({ draft, onSubmit }: { draft: QuestionDraft; onSubmit: () => void }) {
  const place = useRef<HTMLDivElement>(null)
  const tags = useStore(draft.store, (state) => state.tags)
  const [picker, setPicker] = useState<Picker | null>(null)
  const keys = useQuestionKeys({ onSubmit })
  // The editor's element is made outside React, so it is appended by hand, before the browser
  // paints.
  useLayoutEffect(() => place.current!.append(draft.field.view.dom), [draft])

  const handleClick = ({ target }: MouseEvent): void => {
    // React doesn't draw the chips, so one handler on the box finds them by the `data-tag` that
    // `TagNode` writes.
    const anchor = target instanceof Element ? target.closest<HTMLElement>('[data-tag]') : null
    const type = anchor?.dataset.tag as TagData['type'] | undefined
    if (anchor && type && type !== 'image-generation') setPicker({ type, anchor })
  }
  const close = (): void => {
    setPicker(null)
    focusOn(draft.field)
  }
  const choose = (tag: TagData): void => {
    // Replaces the very chip the panel is anchored to, so the panel closes right after.
    draft.choose(tag)
    close()
  }
  return (
    <>
      <div ref={place} className={css.field} onClick={handleClick} {...keys} />
      {picker && (
        <AnchoredPanel label={picker.type === 'style' ? '风格' : '比例'} anchor={picker.anchor} onClose={close}>
          <ImageOptions tags={tags} only={picker.type} onChoose={choose} />
        </AnchoredPanel>
      )}
    </>
  )
}
