/*
 * Opens the link view on an address of the test server that holds no film, and expects the retry
 * button after the first attempt and again after a second one.
 */
import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { endShow, showForTest } from '../shell/showForTest'
import { VideoLinkView } from './VideoLinkView'

afterEach(endShow)

test('a film that can’t be had says so, also when it is tried again', async () => {
  showForTest(<VideoLinkView vmProps={{ url: `${location.origin}/nowhere.webm` }} onClose={() => {}} />)
  const again = page.getByRole('button', { name: /^重\s?试$/ })
  await expect.element(again).toBeVisible()
  // Listens before the click, so the event can't be missed, and in the capture phase, because
  // pause doesn't bubble.
  const paused = new Promise((resolve) => document.addEventListener('pause', resolve, { capture: true, once: true }))
  await again.click() // only after a press it begins to play, and is paused by its end
  await paused
  await expect.element(again).toBeVisible()
})
