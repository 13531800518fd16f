import { useLayoutEffect, useRef } from 'react'
import { handleAnswerClick, handleAnswerError, handleAnswerKey } from './answerClicks'
import { cleanHtml } from './drawing/cleanHtml'
import { drawFormula } from './drawing/formulas'
import { useCopying } from './selection/copySelection'
import './answer.css'
import './plugins.css'

function drawStored(html: string): DocumentFragment {
  const clean = cleanHtml(html, { mediaOnPress: true })
  // cleaning takes away the styles by which the parts of a formula find their places
  for (const place of clean.querySelectorAll<HTMLElement>('[data-formula]')) {
    const drawn = place.querySelector('annotation')?.textContent
    if (drawn) drawFormula(place, place.dataset.tex ?? drawn)
  }
  return clean
}

/** An answer that was kept as HTML, by whomever. It is cleaned like that of every answer. */
export function StoredAnswer({ html }: { html: string }) {
  const box = useRef<HTMLDivElement>(null)
  useCopying()
  useLayoutEffect(() => box.current?.replaceChildren(drawStored(html)), [html])
  return (
    <div className="markdown-body">
      <div
        ref={box}
        className="result-inner end"
        onClick={handleAnswerClick}
        onKeyDown={handleAnswerKey}
        onErrorCapture={handleAnswerError}
      />
    </div>
  )
}
