/*
 * Keeps an answer through a fake service that records the text it is sent, then parses that text
 * as HTML: indentation, the blank line within the code and the blank between two bold words must
 * survive.
 */
import { expect, test } from 'vitest'
import { fakeService } from '../../shell/fakeSurroundings'
import { handleFavorite } from './handleFavorite'

test('a kept answer has every blank and every line of its code', async () => {
  const code = 'def words_of(text):\n    return [w for w in text.split()]\n\nprint(words_of("a b"))\n'
  let kept = ''
  fakeService({ '': ({ text }) => void (kept = String(text)) })
  await handleFavorite('拆词', `**先** **后** 都要\n\n\`\`\`python\n${code}\`\`\``, '')
  const page = new DOMParser().parseFromString(kept, 'text/html')
  expect(page.querySelector('pre code')?.textContent).toContain(code)
  expect(page.querySelector('p')?.textContent).toBe('先 后 都要')
})
