import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { MarkdownAnswer } from '../renderer/chat/markdown'
import '../renderer/shell/theme/tokens.css'
import '../renderer/shell/theme/page.css'
import { longAnswer, pieces } from './answer'

const root = createRoot(document.querySelector('#root')!)
const text = longAnswer()

const nextFrame = (): Promise<number> => new Promise(requestAnimationFrame)

function show(shown: string, isAnswerComplete: boolean): void {
  root.render(
    <div id="view" style={{ height: '100%', overflow: 'auto' }}>
      <div style={{ maxWidth: 760, margin: '0 auto', padding: 24 }}>
        <MarkdownAnswer mdText={shown} isAnswerComplete={isAnswerComplete} />
      </div>
    </div>,
  )
}

const html = (): string => document.querySelector('.result-inner')?.innerHTML ?? ''

/** Waits until the page has stopped changing. */
async function settled(): Promise<void> {
  for (let calm = 0, last = -1; calm < 10;) {
    await nextFrame()
    const length = document.querySelector('.result-inner')?.childElementCount ?? 0
    calm = length === last ? calm + 1 : 0
    last = length
  }
}

const bench = {
  clear: () => flushSync(() => root.render(null)),
  html,

  /** The finished text, as it is shown when a conversation is opened again. */
  async open(): Promise<void> {
    show(text, true)
    await settled()
  },

  /** The text in pieces, drawn by React once a frame, the view following its end. Answers the length of every frame. */
  async stream(milliseconds: number, count: number): Promise<number[]> {
    const parts = pieces(text, count)
    const frames: number[] = []
    let [arrived, shown] = ['', 0]
    const start = await nextFrame()
    for (let last = start; shown < parts.length;) {
      const now = await nextFrame()
      frames.push(now - last)
      last = now
      const due = Math.min(parts.length, Math.ceil(((now - start) / milliseconds) * parts.length))
      arrived += parts.slice(shown, due).join('')
      shown = due
      show(arrived, shown === parts.length)
      const view = document.querySelector('#view')
      if (view) view.scrollTop = 1e9
    }
    await settled()
    return frames
  },
}

declare global {
  interface Window {
    bench: typeof bench
  }
}
window.bench = bench
