import { useLayoutEffect, useRef } from 'react'
import { handleAnswerClick, handleAnswerKey } from './answerClicks'
import { cleanHtml } from './drawing/cleanHtml'
import './answer.css'
import './plugins.css'

/** An answer that was kept as HTML, by whomever. It is cleaned like that of every answer. */
export function StoredAnswer({ html }: { html: string }) {
  const box = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => box.current?.replaceChildren(cleanHtml(html, { mediaOnPress: true })), [html])
  return (
    <div className="markdown-body">
      <div ref={box} className="result-inner end" onClick={handleAnswerClick} onKeyDown={handleAnswerKey} />
    </div>
  )
}
