/*
 * Selects lines by real clicks in a browser, then checks what `copyWords` puts on a clipboard made
 * for the test.
 */
import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { copyWords } from './copies'
import { endShow, showForTest } from './showForTest'

afterEach(endShow)

test('three clicks on a line copy it without the line ends below it', async () => {
  showForTest(
    <>
      <pre>{'甲乙\n丙'}</pre>
      <p>丁戊</p>
      {['复制', '重新回答', '分享'].map((name) => (
        <div key={name}>
          <button type="button" aria-label={name} />
        </div>
      ))}
      <p>己</p>
    </>,
  )
  for (const line of ['甲乙', '丁戊']) {
    await page.getByText(line).tripleClick({ position: { x: 5, y: 5 } })
    const clipboardData = new DataTransfer()
    copyWords(new ClipboardEvent('copy', { clipboardData }))
    // The HTML equals the plain text because these words hold no tab, leading space or double
    // space that would need the styled span.
    expect(['text/plain', 'text/html'].map((type) => clipboardData.getData(type))).toEqual([line, line])
  }
})
