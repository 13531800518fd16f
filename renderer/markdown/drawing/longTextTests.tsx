import { createRoot } from 'react-dom/client'
import { expect, test } from 'vitest'
import '../../shell/theme/page.css'
import '../../shell/theme/tokens.css'
import { MarkdownAnswer } from '../MarkdownAnswer'

const LENGTH = 200_000
export const fill = (part: string): string => part.repeat(LENGTH / part.length)
export const fenced = (language: string, part: string): string => `\`\`\`${language}\n${fill(part)}\n\`\`\``

/** Milliseconds. Alone, none takes more than 400; a busy machine needs more than twice as long. */
const LONGEST_TASK = 1000

const nextFrame = (): Promise<number> => new Promise(requestAnimationFrame)

/** Draws a text to its end and scrolls through it. Answers the longest task in milliseconds. */
async function use(parts: readonly string[], marks: number): Promise<number> {
  let longest = 0
  const observer = new PerformanceObserver((list) => {
    for (const { duration } of list.getEntries()) longest = Math.max(longest, duration)
  })
  observer.observe({ type: 'longtask' })
  const box = document.body.appendChild(document.createElement('div'))
  box.style.cssText = 'width: 700px; height: 600px; overflow: auto'
  const root = createRoot(box)
  for (const [index, mdText] of parts.entries()) {
    const isLast = index === parts.length - 1
    root.render(<MarkdownAnswer mdText={mdText} isAnswerComplete={isLast} />)
    for (let frame = 0; frame < 5; frame++) await nextFrame()
  }
  await expect.poll(() => countMarks(box.textContent), { timeout: 30_000, interval: 200 }).toBe(marks)
  for (let step = 0; step < 20; step++) {
    box.scrollTop = (step / 19) * box.scrollHeight
    await nextFrame()
  }
  await nextFrame()
  observer.disconnect()
  root.unmount()
  box.remove()
  return longest
}

const countMarks = (text: string): number => text.split('ж').length - 1

/** Each text is drawn, at once and piece by piece. Every "ж" must be seen in the end. */
export const testLongTexts = (texts: Record<string, string>): void =>
  test.each(Object.entries(texts))(
    '200 KB of %s are drawn to their end and leave the page usable',
    async (_what, text) => {
      const streamed = [0.3, 0.6, 0.9, 1].map((share) => text.slice(0, text.length * share))
      const marks = countMarks(text.replace(/\n\[ж\].*/, ''))
      for (const parts of [[text], streamed]) {
        // what else a busy machine does may lengthen a task, but hardly every time
        let longest = Infinity
        for (let round = 0; round < 4 && longest >= LONGEST_TASK; round++) {
          longest = Math.min(longest, await use(parts, marks))
        }
        expect(longest).toBeLessThan(LONGEST_TASK)
      }
    },
    120_000,
  )
