/*
 * Edits a deck's cover titles and its list of chapters and pages. The maker's state holds the
 * outline; each edit goes through maker.change with a function from "./outline", and the new
 * outline comes back through the store. Rows know only their place and one shared edit object,
 * through which they rename, ask for deletion, start a drag or step by keyboard. Moves and
 * deletions are drawn synchronously, because focus is then looked up in the DOM by position.
 */
import { type KeyboardEvent, memo, type PointerEvent, useEffect, useMemo, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { useStore } from 'zustand'
import type { PptChapter } from '../../shared/service/slides'
import { persistedLocale } from '../shell/texts/locale'
import { DeleteConfirmModal } from '../shell/ui/floating/DeleteConfirmModal'
import { Icon } from '../shell/ui/marks/Icon'
import { IconButton } from '../shell/ui/marks/IconButton'
import { formatChapterOrdinal, move, type Place, remove, rename, TITLE_LIMIT, type Titles } from './outline'
import { OutlineDrag } from './OutlineDrag'
import type { OutlineMaker } from './OutlineMaker'
import css from './PptOutlineEditor.module.css'
import { slideTexts as texts } from './texts'

/** The cover, chapters and pages of a deck: renamed, moved and deleted. */
export function PptOutlineEditor({ maker }: { maker: OutlineMaker }) {
  // Only the outline is selected: typing a cover title makes a new deck but keeps the same
  // outline, so the chapters aren't drawn again.
  const outline = useStore(maker.state, ({ deck }) => deck?.outline)
  const list = useRef<HTMLOListElement>(null)
  // Lies in the list and is handed to OutlineDrag with it. Both exist only while there are
  // chapters, hence the check in pickUp.
  const mark = useRef<HTMLElement>(null)
  const [deleted, setDeleted] = useState<Place>()
  const [news, setNews] = useState('')
  const drag = useRef<OutlineDrag>(undefined)
  // A drag still running when the editor goes is ended with it.
  useEffect(() => () => drag.current?.end(false), [])

  // the rows must not be drawn again because of it
  const edit = useMemo<Edit>(() => {
    // Drawn at once, so that focusOn finds the row at its new place. A page that changes its
    // chapter becomes a new element and would otherwise lose the focus. The new place is also
    // announced through the status line.
    const put = (from: Place, to: Place, isFocused: boolean): void => {
      flushSync(() => {
        maker.change((deck) => ({ outline: move(deck.outline, from, to) }))
        setNews(nameOf(to))
      })
      if (isFocused) focusOn(list.current, to, 'button')
    }
    return {
      rename: (place, title) => maker.change((deck) => ({ outline: rename(deck.outline, place, title) })),
      askToDelete: setDeleted,
      // A chapter's handle lies in a row of its own, so the nearest row would be just its title;
      // the whole chapter is looked up instead. Buttons other than the main one start nothing.
      pickUp(place, event) {
        const row = event.currentTarget.closest<HTMLElement>(place.page === undefined ? '[data-chapter]' : '[data-row]')
        if (event.button !== 0 || !row || !list.current || !mark.current) return
        drag.current = new OutlineDrag(list.current, mark.current, row, place, event.nativeEvent, (to) =>
          put(place, to, false),
        )
      },
      step(place, by) {
        // Read at the time of the key press: this object lives as long as the maker, so an outline
        // caught from a drawing would be out of date after the first edit.
        const to = stepFrom(maker.state.getState().deck?.outline ?? [], place, by)
        if (to) put(place, to, true)
      },
    }
  }, [maker])

  const handleDelete = (): void => {
    // Set whenever the dialog is shown, and the dialog is the one way here.
    const place = deleted!
    flushSync(() => {
      maker.change((deck) => ({ outline: remove(deck.outline, place) }))
      setDeleted(undefined)
    })
    // The deleted place now belongs to what followed it, or to nothing. When the last chapter has
    // gone, the list isn't drawn and no focus is set.
    focusOn(list.current, place, 'input')
  }
  return (
    <section aria-label={texts.curOutline} data-scrolls>
      <header className={css.header}>
        <h2>{texts.curOutline}</h2>
        <span>
          <Icon name="edit" size={16} />
          {texts.editOutline}
        </span>
        <span>
          <Icon name="grip" size={16} />
          {texts.adjustSection}
        </span>
      </header>
      <PptCoverEditor maker={maker} />
      {outline && outline.length > 0 && (
        <ol ref={list} className={css.chapters}>
          {outline.map((chapter, index) => (
            <PptChapterItem key={chapter.id} chapter={chapter} index={index} edit={edit} />
          ))}
          <i ref={mark} hidden className={css.mark} />
        </ol>
      )}
      <p role="status" className="visually-hidden">
        {news}
      </p>
      <DeleteConfirmModal
        visible={deleted !== undefined}
        content={deleted ? deletionOf(deleted) : ''}
        note={persistedLocale === 'en' ? texts.cannotUndo : undefined}
        setVisible={() => setDeleted(undefined)}
        onAgree={handleDelete}
      />
    </section>
  )
}

interface Edit {
  rename: (place: Place, title: string) => void
  askToDelete: (place: Place) => void
  pickUp: (place: Place, event: PointerEvent<HTMLElement>) => void
  /** By the keyboard. */
  step: (place: Place, by: 1 | -1) => void
}

/**
 * Places count from 0, what the user reads counts from 1.
 */
const ordinalOf = (index: number): string => formatChapterOrdinal(index + 1, persistedLocale)

/**
 * For chapter 0, page 2 this names the first chapter and page 3. It serves as the rows' label and
 * as the announcement after a move.
 */
const nameOf = ({ chapter, page }: Place): string => {
  const name = `${texts.aipptChapters} ${ordinalOf(chapter)}`
  return page === undefined ? name : `${name}, ${texts.aipptMainContent} ${page + 1}`
}

const deletionOf = ({ chapter, page }: Place): string =>
  page === undefined ? `${texts.delChapter} ${ordinalOf(chapter)}?` : texts.delMainContent

/** A page at the end of its chapter goes on into the next one. */
function stepFrom(outline: PptChapter[], { chapter, page }: Place, by: 1 | -1): Place | undefined {
  // Past either end there is no such chapter, so the result is undefined and nothing moves.
  if (page === undefined) return outline[chapter + by] && { chapter: chapter + by }
  if (outline[chapter]?.chapterContents[page + by]) return { chapter, page: page + by }
  const next = outline[chapter + by]
  // Down enters the next chapter at its first place; up enters the previous one behind its last
  // page. From chapter 1, page 0 upwards into a chapter of 3 pages gives chapter 0, page 3. A
  // chapter without pages takes it at 0 either way.
  return next && { chapter: chapter + by, page: by === 1 ? 0 : next.chapterContents.length }
}

/** What took the place of something that has gone, else what stands before it. */
function focusOn(list: HTMLElement | null, { chapter, page }: Place, control: 'button' | 'input'): void {
  // Row 0 of a chapter is its title, so page n is row n + 1. After page 2 of three is deleted, row
  // 3 is missing and row 2, page 1, gets the focus; after the only page, it is the chapter's
  // title. A missing chapter falls back to the one before it.
  const chapters = list?.querySelectorAll('[data-chapter]')
  const rows = (chapters?.[chapter] ?? chapters?.[chapter - 1])?.querySelectorAll('[data-row]')
  const row = page === undefined ? rows?.[0] : (rows?.[page + 1] ?? rows?.[page])
  row?.querySelector<HTMLElement>(control)?.focus()
}

function PptCoverEditor({ maker }: { maker: OutlineMaker }) {
  const titles = useStore(maker.state, ({ deck }) => deck?.titles)
  // A plain function rather than a component, so the inputs aren't mounted anew, and don't lose
  // focus, at each key.
  const row = (name: keyof Titles, label: string, placeholder: string) => {
    const value = titles?.[name] ?? ''
    return (
      <label className={css.row}>
        <span>{label}</span>
        <input
          value={value}
          title={value}
          placeholder={placeholder}
          maxLength={TITLE_LIMIT}
          onChange={({ target }) => maker.change((deck) => ({ titles: { ...deck.titles, [name]: target.value } }))}
        />
      </label>
    )
  }
  return (
    <div className={css.chapter}>
      <h3>{texts.coverPage}</h3>
      <div>
        {row('title', texts.mainTitle, '请输入标题')}
        {row('subTitle', texts.subTitle, '请输入副标题')}
      </div>
    </div>
  )
}

interface EntryProps {
  edit: Edit
}

/** Of a chapter with so many rows, until it has been seen. */
const heightOf = (rows: number): number => 16 + 38 * rows

const PptChapterItem = memo(function PptChapterItem({
  chapter,
  index,
  edit,
}: EntryProps & { chapter: PptChapter; index: number }) {
  // The browser gets an estimated height for chapters it hasn't laid out. The added 1 is the
  // title's row: with 3 pages it is 16 + 38 * 4 = 168 pixels.
  return (
    <li
      className={css.chapter}
      data-chapter={index}
      style={{ containIntrinsicHeight: `auto ${heightOf(chapter.chapterContents.length + 1)}px` }}
    >
      <h3>
        {texts.aipptChapters} {ordinalOf(index)}
      </h3>
      <div>
        <Row title={chapter.chapterTitle} chapter={index} edit={edit} />
        {chapter.chapterContents.map((page, at) => (
          <Row
            key={page.id}
            title={page.chapterTitle}
            chapter={index}
            page={at}
            isMarked={Boolean(page.require || page.fileUrl)}
            edit={edit}
          />
        ))}
      </div>
    </li>
  )
})

/**
 * Other keys find nothing here, so they keep their usual effect on the button.
 */
const ARROWS: Readonly<Record<string, 1 | -1>> = { ArrowUp: -1, ArrowDown: 1 }

/** @param isMarked a page with wishes or a file of its own */
const Row = memo(function Row({
  title,
  isMarked,
  edit,
  ...place
}: EntryProps & Place & { title: string; isMarked?: boolean }) {
  // The place arrives as separate chapter and page values, because memo compares props one by one
  // and a fresh object would defeat it. Whatever prop isn't named above ends up in place, so a new
  // one must be named there.
  const isPage = place.page !== undefined
  const label = isPage ? texts.aipptMainContent : texts.aipptChapters
  const name = nameOf(place)
  const handleKeyDown = (event: KeyboardEvent): void => {
    const by = ARROWS[event.key]
    if (!by) return
    // Keeps the arrow key from scrolling as well.
    event.preventDefault()
    edit.step(place, by)
  }
  return (
    <div className={css.row} data-row data-page={isPage} data-marked={isMarked}>
      <button
        type="button"
        className={css.handle}
        title={texts.moveHint}
        aria-label={`${texts.move} ${name}`}
        onPointerDown={(event) => edit.pickUp(place, event)}
        onKeyDown={handleKeyDown}
      >
        <Icon name="grip" size={16} />
      </button>
      <span>{label}</span>
      <input
        aria-label={name}
        value={title}
        title={title}
        placeholder={texts.enter}
        maxLength={TITLE_LIMIT}
        onChange={({ target }) => edit.rename(place, target.value)}
      />
      <IconButton icon="trash" label={`${texts.remove} ${name}`} onClick={() => edit.askToDelete(place)} />
    </div>
  )
})
