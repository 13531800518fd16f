/*
 * Renders a deep report's process view in a browser page with malformed or hostile frames, while a
 * running report grows, and while the reader chooses a life. The tests build answer records either
 * as serialized frames in `message` or as a `liveReport` object, and show them through
 * `showForTest`. The fake host is set up before each test and `endShow` runs after it, so no test
 * relies on what another one drew.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { fakeHost } from '../../shell/fakeSurroundings'
import { endShow, showForTest } from '../../shell/showForTest'
import { ChatSession } from '../../conversation/ChatSession'
import type { ChatAnswerRecord } from '../../conversation/records'
import { DeepReportProcessView } from './DeepReportProcessView'
import { AskForLife } from './state'

beforeEach(() => void fakeHost())
afterEach(endShow)

const TEXT = '夜市办得好，靠固定的负责人。'
const text = { type: 'deep_report_content', data: { content: TEXT } }
const thoughts = { type: 'deep_report_outline', data: { outline: { thinking: '先看谁来逛' } } }
const learned = (learning: unknown) => ({ type: 'deep_report_learning', data: { learning } })
/**
 * The title would become an `img` element if it were drawn as HTML, and the url would run a script
 * if it became a link's target.
 */
const hostile = { id: 1, title: '<img src=x onerror=alert(1)>', url: 'javascript:alert(1)' }

const reportOf = (...frames: unknown[]): ChatAnswerRecord => ({
  origin: 'resp',
  sid: 'a',
  protocolType: 1,
  message: JSON.stringify(frames),
})

// Each row's frames come before the good text frame, so a reader that gave up at the first bad one
// would lose the text.
test.each<[string, unknown[]]>([
  ['nothing but its text', []],
  ['a broken outline', [{ type: 'deep_report_outline', data: { outline: { chapter: [null] } } }]],
  ['steps that are none', [thoughts, learned([null, 5, { chapterTitle: '一、客流', search: 'x' }])]],
  ['chapters without their entries', [thoughts, learned([{ thinkingObj: null }, { chapterTitle: 7 }])]],
  ['hostile pages', [thoughts, learned([{ chapterTitle: '一', thinking: '想', sq: ['问'], search: [hostile, null] }])]],
  ['links that run something', [{ type: 'deep_report_life_report', data: { report: { htmlLink: hostile.url } } }]],
])('a report with %s keeps its text', async (_what, frames) => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  showForTest(<DeepReportProcessView answer={reportOf(...frames, text)} />)
  await expect.element(page.getByText(TEXT)).toBeVisible()
  expect(document.querySelectorAll('iframe, img[src="x"], [href^="javascript"]')).toHaveLength(0)
  warn.mockRestore()
})

test('all steps of a running report come, and their end stays in sight until the reader leaves it', async () => {
  // `grown(12)` holds chapters 0 to 11, so 第11章 is its last. Past the first chapter a title reads
  // 接下来，我将进一步分析第11章, and the test looks for the end of it.
  const grown = (count: number): ChatAnswerRecord => ({
    origin: 'resp',
    protocolType: 1,
    message: '',
    liveReport: {
      step: 'deep_report_learning',
      botThinkInfo: '先看谁来逛',
      botLearnInfo: Array.from({ length: count }, (_, index) => ({
        chapterTitle: `第${index}章`,
        thinkingObj: [{ thinking: '想', sqdata: ['问'], search: [{ title: '资料', url: 'https://site.test' }] }],
      })),
    },
  })
  const show = (count: number) => showForTest(<DeepReportProcessView answer={grown(count)} running />)
  const body = (): HTMLElement => document.querySelector('[aria-label="研究步骤"]')!
  // Pixels still hidden below the visible part: 0 at the very end.
  const left = (): number => body().scrollHeight - body().scrollTop - body().clientHeight

  show(12)
  await expect.element(page.getByText('分析第11章')).toBeInTheDocument()
  // Polled because the scrolling follows the growth with a delay; anything below 2 allows for
  // fractional sizes.
  await expect.poll(left).toBeLessThan(2)
  body().scrollTop = 0
  show(15)
  await expect.element(page.getByText('分析第14章')).toBeInTheDocument()
  expect(body().scrollTop).toBe(0)
})

test('a life is chosen once: two skills, one character, and only if the question was taken', async () => {
  const answer = reportOf({ type: 'deep_report_life', data: { isLifeChoose: true } })
  const session = new ChatSession()
  session.update({ chatId: '1', mergedList: [answer] })
  // Refuses at first, so the first click on start must leave the button in place for a second one.
  const ask = vi.fn(async (_text: string, _giveBack: () => void) => false)
  showForTest(
    <AskForLife value={ask}>
      <DeepReportProcessView answer={answer} session={session} />
    </AskForLife>,
  )
  const start = page.getByRole('button', { name: '开启人生' })
  await expect.element(start).toBeDisabled()
  // Two skills fill the choice, so the third, 运气, must stay unpressed, while the character ENFP
  // still counts.
  for (const name of ['财富', '智力', '运气', 'ENFP']) await page.getByRole('button', { name }).click()
  await expect.element(page.getByRole('button', { name: '运气' })).toHaveAttribute('aria-pressed', 'false')
  await start.click()
  ask.mockResolvedValue(true)
  await start.click()
  await expect.element(start).not.toBeInTheDocument()
  const [text, giveBack] = ask.mock.lastCall!
  expect(text).toBe('我选择的技能是财富、智力，性格是ENFP。接下来请为我重启人生吧👉。')
  giveBack() // it was stopped before it had gone
  // This click needs the button back; `ask` still resolves true, so the choice closes again.
  await start.click()
  await expect.element(start).not.toBeInTheDocument()
  await expect.element(page.getByRole('button', { name: '运气' })).toBeDisabled()
})
