/*
 * Draws the Markdown text of an answer and turns a click on one of its films into playback. One
 * click handler serves the whole text and looks up the film from the clicked element.
 */
import { type MouseEvent, useCallback, useContext } from 'react'
import { MarkdownAnswer } from '../../markdown'
import { AnswerPlacesContext, type FilmOpener } from './answerPlaces'

interface ConversationAnswerProps {
  text: string
  complete?: boolean
  /** Of a failed plugin run. */
  logId?: string
  /** State of a translation. */
  content?: string
}

export function ConversationAnswer({ text, complete = true, logId, content }: ConversationAnswerProps) {
  const { films } = useContext(AnswerPlacesContext)
  const handleClick = useCallback(({ target }: MouseEvent) => playFilm(target, films), [films])
  return (
    <MarkdownAnswer
      mdText={text}
      from="cw"
      isAnswerComplete={complete}
      showStreamingCursor={false}
      showQuote={false}
      logId={logId}
      content={content}
      onClick={handleClick}
    />
  )
}

/** Where there is no player, the film plays in its place. */
function playFilm(target: EventTarget, films?: FilmOpener): void {
  // The click may land on a cover or an icon, so the search goes up to the film's wrapper and down
  // again to its video.
  const film = target instanceof Element && target.closest('[data-answertype="hidream_video"]')?.querySelector('video')
  // Once controls are shown, they handle the clicks themselves.
  if (!film || film.controls || !film.src) return
  if (films) return films.openLink(film.src)
  film.controls = true
  film.play().catch((error: unknown) => console.warn('A film did not play', error))
}
