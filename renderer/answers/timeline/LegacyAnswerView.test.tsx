/*
 * Browser tests of what a reader sees when an older answer carries broken or hostile data, when
 * replies come late or fail, and when speech is waited for. Answers are built by answerWith and
 * drawn over a fake host. Where the order of replies matters, the fake service stores the
 * resolvers in an array, and the test releases them one at a time.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { eventBus } from '../../shell/eventBus'
import { fakeHost, fakeService } from '../../shell/fakeSurroundings'
import { endShow, showForTest } from '../../shell/showForTest'
import { ChatSession } from '../../conversation/ChatSession'
import { FeedbackWindow, handleFeedbackClick } from '../feedback'
import type { ChatAnswerRecord } from '../../conversation/records'
import { CitedSources } from '../sources/CitedSources'
import { LegacyAnswerView } from './LegacyAnswerView'

// Vitest takes a function returned from beforeEach for a cleanup, so void drops whatever fakeHost
// gives back.
beforeEach(() => void fakeHost())
afterEach(endShow)

const TEXT = '可以阅读的文字'
/**
 * A plain text answer by default; fields come last and so replace any of these values.
 */
const answerWith = (fields: Partial<ChatAnswerRecord>): ChatAnswerRecord => ({
  origin: 'resp',
  sid: 'a',
  message: TEXT,
  ...fields,
})
/**
 * Cut off inside the inner list, so JSON.parse throws on it.
 */
const broken = '[{"type": "searchSource", "data": ['
/**
 * The title does harm only if it is inserted as HTML, the address only if it becomes the target of
 * a link.
 */
const hostile = { title: '<img src=x onerror=alert(1)>', url: 'javascript:alert(1)' }

test.each<[string, Partial<ChatAnswerRecord>]>([
  ['broken tools and sources', { allTools: broken, traceSource: broken, sourceType: 'search' }],
  ['sources of another form', { traceSource: '{"a": 1}', sourceType: 'search' }],
  [
    'hostile sources',
    { traceSource: JSON.stringify([{ type: 'searchSource', data: [hostile, null] }]), sourceType: 'search' },
  ],
  ['thoughts without their parts', { thinkPeriods: [null, {}, { category: 'brant_search' }, { stage: 'thinking' }] }],
  ['a broken jump line', { temporaryJump: '```temporary_jump\n{"txtArray": [' }],
  [
    'a jump that runs something',
    { temporaryJump: JSON.stringify({ txtArray: [{ text: '点这里', jumpUrl: hostile.url }] }) },
  ],
  ['a broken picture', { type: 'picture', url: { url: 5 } }],
  ['a broken trace of a workflow', { type: 'workflow', workflowOperation: 'x', memorySource: '[{' }],
])('an answer with %s keeps its text', async (_what, fields) => {
  // The answer's own text has to survive, however unusable the fields around it are.
  showForTest(<LegacyAnswerView index={0} answer={answerWith(fields)} />)
  await expect.element(page.getByText(TEXT)).toBeVisible()
  // Folded parts may not be in the document until they are opened, so each collapsed button is
  // clicked before the check below. The list is taken once, before the first click.
  for (const title of page.getByRole('button', { expanded: false }).elements()) await userEvent.click(title)
  // The hostile title may well appear as text. What must not exist is an element made from it, or
  // a link that runs a script.
  expect(document.querySelectorAll('[href^="javascript"], img[src="x"]')).toHaveLength(0)
})

test.each([
  ['a spoken answer without a valid instruction', 'audio', '```multi_audio_instruction\n{"content'],
  ['a film', 'multi_video', '```multi_video\n{"args": {}}\n```'],
])('%s shows no data for programs', async (_what, type, message) => {
  showForTest(<LegacyAnswerView index={0} answer={answerWith({ type, message })} />)
  await expect.element(page.getByRole('group', { name: '回答' })).toBeInTheDocument()
  // A backtick or an opening bracket or brace in the text would mean that the raw instruction
  // block had reached the reader.
  expect(page.getByText(/[`{]/).elements()).toHaveLength(0)
})

test('a source that comes late never opens its dialog again; one that fails can be asked for again', async () => {
  // Every request for a source leaves its resolver here, so answers[0] can be answered after its
  // dialog has been closed.
  const answers: ((reply: unknown) => void)[] = []
  fakeService({ '/trace/source': () => new Promise((resolve) => answers.push(resolve)) })
  showForTest(
    <>
      <LegacyAnswerView index={0} answer={answerWith({ message: '原文[^1^]', v2TraceSourceId: 't' })} />
      <CitedSources conversation="7" />
    </>,
  )
  const mark = page.getByRole('button', { name: '1', exact: true })
  const dialog = page.getByRole('dialog', { name: '参考来源' })
  await mark.click()
  await dialog.getByRole('button', { name: 'Close' }).click()
  await expect.element(dialog).not.toBeInTheDocument()
  // Focus must go back to the mark that opened the dialog, so that keyboard users keep their place
  // in the text.
  await expect.element(mark).toHaveFocus()
  answers[0]?.({ type: 'text', chunk: { data: [{ content: '第一次' }] } })
  // An absence can't be polled for: it would hold at once. The pause gives the late reply time to
  // open the dialog if it were going to.
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(dialog.elements()).toHaveLength(0)

  await mark.click()
  // The first reply arrived after closing, yet a new click asks the service again.
  await expect.poll(() => answers.length).toBe(2)
  // A reply of an unknown type counts as a failure and has to bring up the retry button, which
  // makes the third request.
  answers[1]?.({ type: 'unknown' })
  await dialog.getByRole('button', { name: /重.?试/ }).click()
  await expect.poll(() => answers.length).toBe(3)
  answers[2]?.({ type: 'text', chunk: { data: [{ content: '第三次' }] } })
  await expect.element(dialog.getByText('第三次')).toBeVisible()
})

test('the feedback window asks about its own answer, keeps what was typed when sending fails, and rates the answer where it stands by then', async () => {
  // The two answers have different options, so the text on the screen tells whose were loaded.
  const options = { first: ['来源不可靠'], second: ['画面不清楚'] }
  const late: (() => void)[] = []
  // The current call is already recorded when this runs, so the length is 1 during the first call,
  // which fails, and 2 during the second, which succeeds.
  const sent = vi.fn((_body: unknown) => {
    if (sent.mock.calls.length === 1) throw new Error('busy')
  })
  fakeService({
    '/feedback/option': async ({ sid }) => {
      // Only the options of the first answer are held back. Those of the second come at once, so
      // the older request finishes last.
      if (sid === 'first') await new Promise<void>((resolve) => late.push(resolve))
      // Ids start at 10: the second answer's single option has index 0 and gets id 10, which is
      // the one expected in ids below.
      return options[sid as 'first' | 'second'].map((questionOptionCn, id) => ({ id: id + 10, questionOptionCn }))
    },
    '/type/judge': sent,
  })
  const session = new ChatSession()
  const second = answerWith({ sid: 'second' })
  session.update({ chatId: '7', mergedList: [second] })
  showForTest(
    <>
      <button type="button">点踩</button>
      <FeedbackWindow session={session} />
    </>,
  )
  const anchor = page.getByRole('button', { name: '点踩' })
  const open = (answer: ChatAnswerRecord) =>
    handleFeedbackClick({ answer, type: 'cai', anchor: anchor.element() as HTMLElement })
  await expect.element(anchor).toBeVisible()
  open(answerWith({ sid: 'first' }))
  // The first request must be on its way before the window moves to the second answer, or there
  // would be no late reply to test.
  await expect.poll(() => late.length).toBe(1)
  open(second)
  await expect.element(page.getByRole('checkbox', { name: '画面不清楚' })).toBeVisible()
  // The options of the first answer arrive while the window shows the second; further down they
  // must still be absent.
  late[0]?.()

  await page.getByRole('checkbox', { name: '画面不清楚' }).click()
  const remark = page.getByRole('textbox')
  await remark.fill('太暗了')
  await userEvent.keyboard('{Escape}') // a slip must not cost it
  const submit = page.getByRole('button', { name: /提.?交/ })
  await submit.click()
  // This is the call that throws. The remark has to be there afterwards, so that it can be sent
  // again.
  await expect.poll(() => sent.mock.calls.length).toBe(1)
  await expect.element(remark).toHaveValue('太暗了')
  expect(page.getByText('来源不可靠').elements()).toHaveLength(0)

  const question = { origin: 'req', id: 'q', message: '还有呢？' } as const
  // The new question moves the rated answer from place 0 to place 1 while the window is open. A
  // place remembered from the opening would now point at the question.
  session.update({ mergedList: [question, second] })
  await submit.click()
  await expect.element(remark).not.toBeInTheDocument()
  expect(sent).toHaveBeenLastCalledWith({
    sid: 'second',
    chatId: '7',
    status: 2,
    ids: [10],
    reason: '画面不清楚',
    remark: '太暗了',
  })
  // The rating lands on the answer with its sid, and the question before it stays untouched.
  expect(session.state.mergedList).toEqual([question, { ...second, status: 2 }])

  open(second)
  await expect.element(remark).toBeVisible()
  // Nothing has been typed this time, so Escape does close the window, and focus returns to the
  // button it was opened from.
  await userEvent.keyboard('{Escape}')
  await expect.element(remark).not.toBeInTheDocument()
  await expect.element(anchor).toHaveFocus()
})

test.each([
  ['plays as soon as it is whole', undefined, 1],
  ['stays silent after another sound has begun', 'stopAudio', 0],
] as const)('a spoken answer that is waited for %s', async (_how, event, times) => {
  // The stub resolves at once and counts the calls, so no real sound has to be decoded.
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue()
  const spoken = answerWith({ type: 'multi_audio', rawData: 'RIFF', sid: '' })
  showForTest(<LegacyAnswerView index={-1} answer={spoken} running />)
  await page.getByRole('button', { name: '生成后播放' }).click()
  // The event falls between the request to play and the finished answer, so it has to cancel the
  // waiting playback.
  if (event) eventBus.emit(event)
  showForTest(<LegacyAnswerView index={0} answer={{ ...spoken, sid: 'a' }} />)
  await expect.element(page.getByRole('button', { name: times ? '停止播放' : '播放' })).toBeVisible()
  expect(play).toHaveBeenCalledTimes(times)
  play.mockRestore()
})
