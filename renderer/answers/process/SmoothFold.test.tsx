/*
 * Checks in a real layout that folding moves what stands below from its old place to its new one
 * without a jump. `show` renders synchronously, so `top` can measure at once, and the animation is
 * paused to look at chosen moments.
 */
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, test } from 'vitest'
import { SmoothFold } from './SmoothFold'

test('what lies below glides to its place and never beyond it', () => {
  const box = document.body.appendChild(document.createElement('div'))
  const root = createRoot(box)
  const show = (folded: boolean) =>
    flushSync(() =>
      root.render(
        <>
          <SmoothFold folded={folded}>
            <p style={{ height: folded ? 20 : 100, margin: '0 0 12px' }} />
          </SmoothFold>
          <output>answer</output>
        </>,
      ),
    )
  const top = () => Math.round(box.lastElementChild!.getBoundingClientRect().top)
  show(false)
  const before = top()
  show(true)
  const fold = box.firstElementChild!.getAnimations()[0]!
  fold.pause()
  fold.currentTime = 0
  expect(top()).toBe(before)
  // Just short of the 240 ms that the animation lasts: a jump at its end would show.
  fold.currentTime = 239.9
  const last = top()
  fold.finish()
  expect(top()).toBe(last)
  // 100 - 20 = 80; the 12px margin is there in both states.
  expect(before - last).toBe(80)
  root.unmount()
  box.remove()
})
