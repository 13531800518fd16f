/*
 * Checks the marked result of comparing two HTML texts, from single words up to blocks, lists,
 * table cells and code. Each case goes through `diff`, which turns the marks into short signs so
 * that the expected HTML stays readable.
 */
import { expect, test } from 'vitest'
import { computeHtmlDiff } from './computeHtmlDiff'

/** The marks in short: -taken away-, +added+, ~modified~. */
function diff(before: string, after: string, options?: { showsModified: boolean }): string {
  const box = document.createElement('div')
  box.append(computeHtmlDiff(before, after, options))
  for (const [kind, sign] of Object.entries({ delete: '-', insert: '+', modify: '~' }))
    for (const mark of box.querySelectorAll(`[data-diff-type=${kind}]`)) {
      // The signs go inside the marked element, so a marked block reads `<p>+二+</p>`. A picture is
      // marked too, but `innerHTML` writes no children for an `img`, so its signs don't show.
      mark.prepend(sign)
      mark.append(sign)
      for (const name of ['class', 'role', 'data-diff-type']) mark.removeAttribute(name)
    }
  // Marked words sit in spans of their own; without those tags just the signs remain around them.
  return box.innerHTML.replaceAll(/<\/?span>/g, '')
}

// In "another text" the paragraphs share no character, so their likeness of 0 is below `ALIKE` and
// they stay two blocks. In "a form" the words are equal, so the whole new heading counts as added.
test.each([
  ['the same', '<p>一样</p>', '<p>一样</p>', '<p>一样</p>'],
  ['a word', '<p>我们明天去海边</p>', '<p>我们后天去海边</p>', '<p>我们-明天-+后天+去海边</p>'],
  ['a block between others', '<p>一</p><p>三</p>', '<p>一</p><p>二</p><p>三</p>', '<p>一</p><p>+二+</p><p>三</p>'],
  ['an empty block', '<p>一</p>', '<p>一</p><p></p>', '<p>一</p><p>++</p>'],
  ['everything', '<p>全部</p>', '', '<p>-全部-</p>'],
  ['another text', '<p>海边的风很大</p>', '<p>账单已经付清</p>', '<p>-海边的风很大-</p><p>+账单已经付清+</p>'],
  ['a look', '<p>很重要的事</p>', '<p>很<strong>重要</strong>的事</p>', '<p>很-重要-+<strong>重要</strong>+的事</p>'],
  ['a form', '<p>标题</p>', '<h2>标题</h2>', '<h2>+标题+</h2>'],
  [
    'an item of a nested list',
    '<ul><li><p>一</p><ul><li><p>二</p></li></ul></li></ul>',
    '<ul><li><p>一</p><ul><li><p>二</p></li><li><p>三</p></li></ul></li></ul>',
    '<ul><li><p>一</p><ul><li><p>二</p></li><li>+<p>三</p>+</li></ul></li></ul>',
  ],
  [
    'a cell',
    '<table><tbody><tr><td>人数</td><td>六</td></tr></tbody></table>',
    '<table><tbody><tr><td>人数</td><td>八</td></tr></tbody></table>',
    '<table><tbody><tr><td>人数</td><td>-六-+八+</td></tr></tbody></table>',
  ],
  [
    'a line of code',
    '<pre><code>a\nb</code></pre>',
    '<pre><code>a\nc</code></pre>',
    '<pre><code>a\n</code>-<code>b</code>-+<code>c</code>+</pre>',
  ],
  ['a picture', '<img src="data:image/png,1">', '', '<img src="data:image/png,1">'],
])('%s', (_why, before, after, expected) => expect(diff(before, after)).toBe(expected))

test('what takes the place of something similar is modified, where that is asked for', () => {
  const [before, after] = ['<p>在茶亭签到，领马甲和水</p>', '<p>在茶亭签到，领马甲和雨衣和水</p>']
  expect(diff(before, after, { showsModified: true })).toContain('+')
  // Of the four characters in `abce`, three occur in `abcd`: 3 / 4 = 0.75, above the 0.4 of
  // `ALIKE`, hence modified. The words added above replace nothing and stay insertions.
  expect(diff('<p>第 abcd 号</p>', '<p>第 abce 号</p>', { showsModified: true })).toBe('<p>第 -abcd-~abce~ 号</p>')
})

test('hostile versions run nothing and cover nothing', () => {
  const hostile =
    '<p style="position:fixed;color:red" onclick="alert(1)">字</p><script>alert(2)</script><a href="javascript:alert(3)">链接</a>'
  // `script` also matches a `javascript:` address, and `alert` the handler in `onclick`. The
  // colour and the link's words are not checked.
  expect(diff('', hostile)).not.toMatch(/position|alert|script/)
})
