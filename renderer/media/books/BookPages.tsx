/*
 * Shows a book two pages at a time and reads its pages aloud through the shared answerSpeaker. The
 * buttons and arrow keys all go through turn, which checks the bounds and stops the reading before
 * it moves on. Each page asks useReadAloud what is being read, so its button follows the speaker
 * and not a state of its own.
 */
import { type MouseEvent, useEffect, useRef, useState } from 'react'
import type { StoryPage } from '../../../shared/service/agents'
import { popups } from '../../shell/popups'
import { Icon } from '../../shell/ui/marks/Icon'
import { IconButton } from '../../shell/ui/marks/IconButton'
import { Picture } from '../../shell/ui/things/Picture'
import { answerSpeaker, useReadAloud } from '../../speech'
import { useFirstFocus } from '../useFirstFocus'
import css from './books.module.css'

/** Two pages lie open at a time. */
const SPREAD = 2

/** A book to leaf through, also by the arrow keys. A click on a page reads it aloud. */
export function BookPages({ pages }: { pages: readonly StoryPage[] }) {
  // Index of the left page. It moves by SPREAD from 0 and so stays even.
  const [first, setFirst] = useState(0)
  // The speaker is shared and would read on after the book is gone.
  useEffect(() => () => answerSpeaker.stop(), [])
  const book = useRef<HTMLDivElement>(null)
  useFirstFocus(book) // the arrow keys turn its pages at once
  const turn = (by: number): void => {
    // With 5 pages, first goes 0, 2, 4. At 4 the next turn would give 6, which isn't below 5, so
    // it warns and stays, with the last page lying alone. A book without pages warns both ways.
    if (first + by < 0) return void popups.message.warning('已到故事第一节')
    if (first + by >= pages.length) return void popups.message.warning('已到故事最后一节')
    answerSpeaker.stop()
    setFirst(first + by)
  }
  return (
    <div
      ref={book}
      tabIndex={-1}
      role="group"
      aria-label="绘本"
      className={css.book}
      onKeyDown={({ key }) => {
        if (key === 'ArrowLeft') turn(-SPREAD)
        if (key === 'ArrowRight') turn(SPREAD)
      }}
    >
      <IconButton icon="back" label="上一页" size={32} onClick={() => turn(-SPREAD)} />
      <div className={css.spread}>
        {pages.slice(first, first + SPREAD).map((page, index) => (
          <Page key={page.id} page={page} position={`${first + index + 1}/${pages.length}`} />
        ))}
      </div>
      <IconButton icon="forward" label="下一页" size={32} onClick={() => turn(SPREAD)} />
    </div>
  )
}

function Page({ page: { message, url, sid }, position }: { page: StoryPage; position: string }) {
  // With a sid it tells whether this page is being read, which sets the icon; without one, whether
  // anything is. So a press while another page is read only stops that one, and the next press
  // starts this page.
  const { playing: isPlaying } = useReadAloud(sid)
  const { playing: isAnyPlaying } = useReadAloud()
  const read = (): void =>
    isAnyPlaying ? answerSpeaker.stop() : answerSpeaker.toggle({ sid, text: message, language: 'cn' })
  // A click on the button bubbles up to the article as well. Without the check for a button, read
  // would run twice for one press.
  const handleClick = ({ target, detail: clicks }: MouseEvent): void => {
    // the second click of a double click would end the reading at once
    if (clicks <= 1 && !(target as Element).closest('button')) read()
  }
  return (
    <article className={css.page} onClick={handleClick}>
      <div className={css.picture}>{url ? <Picture src={url} /> : <Icon name="picture" size={32} />}</div>
      <p>{message}</p>
      <footer>
        <IconButton icon={isPlaying ? 'pause' : 'play'} label={isPlaying ? '停止朗读' : '朗读'} onClick={read} />
        {position}
      </footer>
    </article>
  )
}
