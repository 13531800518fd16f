/*
 * Checks the text side of speech without sound or sockets: which words are said, where a growing
 * answer may be cut, which voice a language gets and how recognized words join typed ones.
 */
import { expect, test } from 'vitest'
import { withSpoken } from './listening/writeSpoken'
import { languageOf, voiceFor } from './speaking/language'
import { GrowingSpeech, spokenText } from './speaking/spokenText'
import { defaultActiveVcn } from './voices'

const answer = `## 准备 **三样**东西 🐱

1. 猫砂盆，见[说明](https://a.test/?q=1)。
2. 先运行 \`npm\`，不要写 \`a = b => c\`：

   \`\`\`js
   const cat = '喵'
   \`\`\`

| 品种 | 价格 |
| --- | --- |
| 橘猫 | 300 |

更多在 https://a.test/more ，或 ![图](https://a.test/i.png)看图[^1^]。`

const said = `准备 三样东西
猫砂盆，见说明。
先运行 npm，不要写 ：
品种, 价格
橘猫, 300
更多在 ，或 看图。`

test('marks, code and addresses are not read, however the text arrives', () => {
  expect(spokenText(answer)).toBe(said)
  // Such short pieces break inside fences, links and table rows. The u flag keeps the two halves
  // of the emoji together.
  const pieces = [1, 3, 7, 40].map((length) => {
    const speech = new GrowingSpeech()
    const found = (answer.match(new RegExp(`[^]{1,${length}}`, 'gu')) ?? []).map((piece) => speech.add(piece))
    return [...found, speech.end()].join('').replaceAll('\n', '')
  })
  // Each piece is trimmed, so breaks at its edges are lost and only the words can be compared.
  expect(pieces).toEqual(pieces.map(() => said.replaceAll('\n', '')))
})

// In the formula only the part with spaces gets parentheses: 0.99 × 1 does, 6 doesn't. The matrix
// keeps a backslash after all replacements and so becomes empty.
test.each([
  ['the boxes of tasks', '- [ ] 带一件薄羽绒\n- [x] 订票', '带一件薄羽绒\n订票'],
  ['a link that leads nowhere', '见[说明](javascript:void)。', '见说明。'],
  ['a formula', '患病率是 $1\\%$，$\\frac{0.99 \\times 1}{6}$ 除外。', '患病率是 1%，(0.99 × 1)/6 除外。'],
  ['powers and products', '2**10 等于 1024，**3**2** 等于 9，3*4*5=60。', '2^10 等于 1024，3^2 等于 9，3×4×5=60。'],
  ['a formula for the eye', '写成矩阵：\n\n$$\n\\begin{pmatrix} 1 & 0 \\\\ 0 & 1 \\end{pmatrix}\n$$', '写成矩阵：'],
])('%s as a person would say it', (_what, text, expected) => expect(spokenText(text)).toBe(expected))

// The quoted sentence waits because a closing quotation mark could still follow its full stop.
test.each([
  ['a sentence is said before its line ends', '今天晴。明天', '今天晴。'],
  ['what was quoted keeps its last mark', '“今天晴。', ''],
  ['an address is no end of a sentence', '见 https://a.test/?q=1', ''],
  ['a link is said whole', '见[第一章。开头', ''],
  ['code is waited for', '看：\n```js\nlet a\n', '看：'],
])('%s', (_why, text, expected) => expect(new GrowingSpeech().add(text)).toBe(expected))

// The Bayes row has 2 Han characters against 11 Latin words of two or more letters, so it is
// English.
test.each([
  ['用 Python 写一段统计词频的代码', 'zh-xiaoning'],
  ['Bayes 定理 in a word: update what you believe with what you see.', 'en-grace'],
  ['今日は天気がいいですね', 'ja-haruka'],
  ['오늘 날씨가 좋네요', 'ko-jisoo'],
  ['Сегодня хорошая погода', 'ru-daria'],
])('%s is read by %s', (text, voice) => expect(voiceFor(languageOf(text), defaultActiveVcn).vcn).toBe(voice))

// In the third row only 天气 is new after 今天, so it goes behind the typed question mark.
test.each([
  ['behind what stood there', '你好，', '', '今天', '你好，今天'],
  ['words that were understood better', '你好，今天', '今天', '金田', '你好，金田'],
  ['typed behind them meanwhile', '今天？', '今天', '今天天气', '今天？天气'],
  ['typed behind words that are understood better', '今天？', '今天', '金田天气', '今天？天气'],
  ['understood better behind what was typed', '今天？天汽', '今天天汽', '今天天气好', '今天？天气好'],
])('spoken words: %s', (_why, value, heard, text, expected) => expect(withSpoken(value, heard, text)).toBe(expected))
