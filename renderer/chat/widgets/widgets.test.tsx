/*
 * Tests three widgets in a real browser page: the follow-up questions, the role picker of a story
 * and the canvas for generated pages. Each test starts with a fake host and ends with endShow;
 * what the service answers is set within the test that needs it.
 */
import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { configuration } from '../../shell/configuration'
import { fakeHost, fakeService } from '../../shell/fakeSurroundings'
import { endShow, showForTest } from '../../shell/showForTest'
import { useBotStore } from '../../conversationList'
import { currentChatId } from '../../conversationList/state'
import { lastChildChatIdAtom } from '../../conversation'
import { Story } from './companions/StoryRolePicker'
import { clearRecommendQlist, getRecommendQlist, recommendedAtom } from './goingOn/recommendQuestions'
import { CodeCanvas } from './report/CodeCanvas'

beforeEach(() => void fakeHost())
afterEach(endShow)

test('questions that come after the next one was asked are dropped', async () => {
  // Holds the replies back, so that the test decides when each request is answered.
  const replies: ((questions: unknown) => void)[] = []
  fakeService({ '/recommendQues': () => new Promise((resolve) => replies.push(resolve)) })
  const answer = (sid: string) => ({ origin: 'resp' as const, sid, message: '好' })
  const first = getRecommendQlist('第一个问题', answer('a'))
  // The request must have arrived before going on; only then is replies[0] surely that of the
  // first question.
  await expect.poll(() => replies.length).toBe(1)
  clearRecommendQlist()
  const second = getRecommendQlist('第二个问题', answer('b'))
  await expect.poll(() => replies.length).toBe(2)
  replies[0]?.([{ question: '晚了' }])
  await first
  // The late reply has changed nothing: the sid is already that of the second answer, whose
  // questions are still awaited.
  expect(getDefaultStore().get(recommendedAtom)).toEqual({ sid: 'b', questions: null })
  replies[1]?.([{ question: '正好' }])
  await second
  expect(getDefaultStore().get(recommendedAtom)?.questions).toEqual(['正好'])
})

test('the chosen role plays in its story, also before the service lists it', async () => {
  // The book has no roles yet in the service, so the name expected at the end can only come from
  // the choice just made.
  fakeService({
    '/story/roles': () => [{ id: 1, name: '小狐狸', imageUrl: `${location.origin}/main/assets/icon.png` }],
    '/story/book-roles': () => [],
  })
  const { set } = getDefaultStore()
  set(currentChatId, 7)
  set(lastChildChatIdAtom, 70)
  useBotStore.setState({ botDetailInfo: { channel: 'pictureBook' } })
  showForTest(<Story />)
  await page.getByRole('button', { name: '小狐狸' }).click()
  await page.getByRole('button', { name: '开始共创' }).click()
  await expect.element(page.getByText('本篇角色')).toHaveTextContent('小狐狸')
})

test('the canvas hands a page to a frame that reaches nothing outside', async () => {
  // A small runner that sends back the code it was handed, together with its own origin.
  const runner = `<script>onmessage = ({ data }) => parent.postMessage({ got: data.code, origin }, '*')</script>`
  configuration.codeRunner = `data:text/html,${encodeURIComponent(runner)}`
  const got = new Promise((resolve) => {
    const listen = ({ data }: MessageEvent): void => {
      // Other messages may reach the window as well; only the runner's reply carries a text in
      // got.
      if (typeof data?.got !== 'string') return
      removeEventListener('message', listen)
      resolve(data)
    }
    addEventListener('message', listen)
  })
  showForTest(<CodeCanvas code="<h1>你好</h1>" />)
  // An opaque origin reads as the text "null". The pattern is bound to the end only, which leaves
  // room for what withFirstScripts puts before the page.
  expect(await got).toEqual({ got: expect.stringMatching(/<h1>你好<\/h1>$/), origin: 'null' })
  await expect.element(page.getByRole('status')).not.toBeInTheDocument()
})
