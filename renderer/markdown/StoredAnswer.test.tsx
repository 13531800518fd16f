/*
 * Shows kept HTML in a real page and looks at the resulting elements, once for hostile markup and
 * once for a formula.
 */
import { afterEach, expect, test } from 'vitest'
import { endShow, showForTest } from '../shell/showForTest'
import { drawToHtml } from './drawToHtml'
import { StoredAnswer } from './StoredAnswer'

afterEach(endShow)

test('kept HTML shows its text, and neither runs nor leads into the program', async () => {
  // Script, error handler, link and frame would all set the same window property, so the one check
  // at the end covers them.
  const html = `<h2>潮汐</h2><script>window.wasRun = 1</script><img src="x" onerror="window.wasRun = 1">
    <a href="javascript:window.wasRun = 1">表</a><iframe srcdoc="<script>parent.wasRun = 1</script>"></iframe>`
  showForTest(<StoredAnswer html={html} />)
  await expect.poll(() => document.querySelector('h2')?.textContent).toBe('潮汐')
  document.querySelector('a')?.click()
  expect(
    document.querySelector('.markdown-body')?.querySelector('script, iframe, [onerror], [href^="javascript"]'),
  ).toBeNull()
  expect(window).not.toHaveProperty('wasRun')
})

test('formulas come back whole', async () => {
  showForTest(<StoredAnswer html={await drawToHtml('$$\\frac{a}{b}$$')} />)
  await expect.poll(() => document.querySelector('.katex-html .vlist')?.textContent).toBe('ba')
  // Cleaning strips inline styles, so a height in em proves that the formula was drawn anew from
  // its source.
  expect(document.querySelector<HTMLElement>('.katex-html .vlist')?.style.height).toMatch(/em$/)
})
