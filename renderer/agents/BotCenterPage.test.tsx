/*
 * Runs the whole market page in a real browser against a faked host and a faked service. The tests
 * cover mixing in recommendations, paging, late answers, how an agent is opened, and how the
 * search field and the lists affect each other. The view and the bot store live outside the
 * component, so each test begins by resetting them, and the page must be shown only after the
 * fakes it needs are in place.
 */
import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { BotMarketItem } from '../../shared/service/agents'
import { useBotStore } from '../conversationList'
import { fakeHost, fakeService } from '../shell/fakeSurroundings'
import { endShow, showForTest } from '../shell/showForTest'
import { interleave } from './agentPages'
import { BotCenterPage } from './BotCenterPage'
import { FIRST_VIEW, viewAtom } from './place'

let host: ReturnType<typeof fakeHost>
/**
 * One spy answers three host requests, so a single check can tell that none of them was made.
 */
const opened = vi.fn(() => ({ success: true }))
beforeEach(() => {
  host = fakeHost({
    'open:conversation': opened,
    'open:character-chat': opened,
    'navigate:local': opened,
    'store:get': (key: string) => `my ${key}`,
  })
  // The spy outlives a test, and calls of an earlier one would spoil the check that it wasn't
  // called.
  opened.mockClear()
  localStorage.clear()
  getDefaultStore().set(viewAtom, FIRST_VIEW)
  // The keys 3 and 4 come back below as the `botType` of the requests for pages.
  useBotStore.setState({
    botTypeList: [
      { key: 3, name: '写作' },
      { key: 4, name: '生活' },
    ],
    curBotType: 1,
  })
})
afterEach(() => {
  // the market remembers the button that had the focus, and would give it back in the middle of the next test
  ;(document.activeElement as HTMLElement).blur()
  endShow()
})

/**
 * `more` is spread last, so it can add fields or replace the id and the name.
 */
const agent = (botId: number, more: BotMarketItem['bot'] = {}): BotMarketItem => ({
  realBotId: botId,
  bot: { botId, botName: `智能体${botId}`, ...more },
})
/**
 * The digit is required so that buttons which merely contain the word, without a number, aren't
 * counted.
 */
const names = () => page.getByRole('button', { name: /智能体\d+/ }).elements().length
const press = (name: string | RegExp) => page.getByRole('button', { name }).first().click()
const choose = (name: string) => page.getByRole('radio', { name }).click()

// After every five found ones comes a recommended one, as long as there are any. With 12 found, 甲
// follows 5 and 乙 follows 10, and 丙 is left out because only two more come after. With one
// recommended, the rest simply goes on after it.
test.each([
  [12, 3, '1 2 3 4 5 甲 6 7 8 9 10 乙 11 12'],
  [10, 3, '1 2 3 4 5 甲 6 7 8 9 10 乙'],
  [3, 3, '1 2 3'],
  [10, 1, '1 2 3 4 5 甲 6 7 8 9 10'],
])('of %i found and %i recommended ones every sixth is recommended', (found, count, expected) => {
  const list = Array.from({ length: found }, (_, index) => `${index + 1}`)
  expect(interleave(list, ['甲', '乙', '丙'].slice(0, count)).join(' ')).toBe(expected)
})

test('the market goes on as one scrolls, without gaps or doubles, and says when it could not be loaded', async () => {
  const asked: unknown[] = []
  let isBroken = true
  fakeService({
    '/bot/page': ({ pageIndex }) => {
      // Throws before the page is noted, so the failed attempt doesn't appear in `asked`.
      if (isBroken) throw new Error('busy')
      asked.push(pageIndex)
      // the market has moved meanwhile: the last one comes again
      const from = (Number(pageIndex) - 1) * 44
      // Pages of 45 start 44 apart: 5000 to 5044, 5044 to 5088, 5088 to 5132. Each shares one
      // agent with the page before, so three pages hold 133 different ones rather than 135.
      return { total: 100, pageList: Array.from({ length: 45 }, (_, index) => agent(5000 + from + index)) }
    },
  })
  showForTest(<BotCenterPage />)
  await expect.element(page.getByText('现在没有推荐')).toBeVisible()
  await choose('写作')
  await expect.element(page.getByText('没能加载智能体')).toBeVisible()
  isBroken = false
  // An antd button may put a space between two Chinese characters, which the pattern allows for.
  await press(/重.?试/)
  await expect.poll(names).toBe(45)
  const scroller = page.getByRole('main').element()
  await expect
    .poll(() => {
      // Scrolls again at each look, because every page that arrives moves the end further down.
      scroller.scrollTop = scroller.scrollHeight
      return names()
    })
    .toBe(133)
  // Two pages give 89 different agents, fewer than the total of 100; three give 133, and no fourth
  // is asked for.
  expect(asked).toEqual([1, 2, 3])
})

test('a slow answer never replaces a later choice', async () => {
  // Keeps the resolver of each request by its category, so the test decides the order of the
  // answers.
  const answers = new Map<unknown, (answer: object) => void>()
  fakeService({ '/bot/page': ({ botType }) => new Promise((resolve) => answers.set(botType, resolve)) })
  showForTest(<BotCenterPage />)
  await choose('写作')
  await expect.poll(() => answers.size).toBe(1)
  await choose('生活')
  await expect.poll(() => answers.size).toBe(2)
  // The later choice, 4, is answered first; the answer for 3 comes when its list is no longer
  // shown.
  answers.get(4)?.({ total: 1, pageList: [agent(42)] })
  await expect.element(page.getByRole('button', { name: /智能体42/ })).toBeVisible()
  answers.get(3)?.({ total: 1, pageList: [agent(31)] })
  // That something doesn't appear can't be polled for, so the page gets a little time to draw it
  // wrongly.
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(page.getByRole('button', { name: /智能体31/ }).elements()).toHaveLength(0)
})

// In the first row the item names conversation 6, yet 7 is expected, which was updated a day
// later. In the second, 8 isn't in the list of conversations, so the newly created 70 opens. In
// the last, the id 'of 6' arises only if the request carries the market entry and no
// `personalityId`; otherwise it would be 5.
test.each<[string, BotMarketItem, string, unknown]>([
  ['goes on in the last conversation with it', agent(1, { chatId: 6 }), 'open:conversation', { id: 7, botId: 1 }],
  ['whose conversation was deleted begins a new one', agent(3, { chatId: 8 }), 'open:conversation', { id: 70 }],
  [
    'of the market is added, and opens although that fails',
    agent(2, { marketBotId: 9 }),
    'open:conversation',
    { id: 70 },
  ],
  [
    'that is a character of the market is named by its entry',
    { personality: { personalityId: 5, agentName: '智能体5', marketId: 6, marketStatus: 4 } },
    'open:character-chat',
    { chatId: 80, personalityId: 'of 6' },
  ],
])('an agent %s', async (_how, item, request, expected) => {
  fakeService({
    '/bot/home/get': () => [{ title: '推荐', category: 'x', refKey: '', botDetails: [item] }],
    '/all-chat-list': () => {
      if (!item.bot) throw new Error('busy') // nobody needs it
      return [
        { id: 6, botId: 1, updateTime: '2026-01-01 08:00:00' },
        { id: 7, botId: 1, updateTime: '2026-01-02 08:00:00' },
      ]
    },
    '/create-chat-list': ({ botId }) => ({ id: 70, botId }),
    '/add-bot': () => {
      throw new Error('busy')
    },
    '/addPersonality': ({ marketId, personalityId }) => ({
      id: 80,
      personalityId: personalityId ?? `of ${String(marketId)}`,
    }),
  })
  showForTest(<BotCenterPage />)
  await press(/智能体\d/)
  // Only the named fields are compared, so the request may carry more.
  await expect.poll(() => host.heard(request as 'open:conversation')?.[0]).toMatchObject(expected as object)
})

// The faked store answers `my ` and the key, so the blank appears as `+` in the address. `%26`
// shows that an encoded ampersand isn't decoded on the way.
test.each([
  [2163210, /oauth\/send-redirect\/vornex_melvar$/],
  [2546695, /entrance\?uid=my\+account_id&sid=my\+ssoSessionId$/],
  [2468997, /0bc9ee77[\w-]+\?accessToken=secret%26x$/],
])('agent %i leads to a site of its own', async (botId, address) => {
  // Returns null and opens nothing, so the test only reads the address that was asked for.
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  fakeService({
    '/bot/home/get': () => [{ title: '推荐', category: 'x', refKey: '', botDetails: [agent(botId)] }],
    '/send-redirect/partner': () => 'https://partner.test/?accessToken=secret%26x',
  })
  showForTest(<BotCenterPage />)
  await press(/智能体\d/)
  await expect.poll(() => open.mock.lastCall?.[0]).toMatch(address)
  expect(opened).not.toHaveBeenCalled()
  open.mockRestore()
})

// The search answers with agent 9 and every category with agent 3, so the visible name tells which
// list is shown.
test('the list follows the search field when that is emptied, and when another range is chosen', async () => {
  fakeService({
    '/bot/search': () => ({ searchResult: [agent(9)], recommend: [] }),
    '/bot/page': () => ({ total: 1, pageList: [agent(3)] }),
  })
  showForTest(<BotCenterPage />)
  const field = page.getByRole('searchbox')
  // Waits for the result, so that the next step starts from a finished search.
  const search = async (): Promise<void> => {
    await field.fill('九')
    await userEvent.keyboard('{Enter}')
    await expect.element(page.getByRole('button', { name: /智能体9/ })).toBeVisible()
  }
  await search()
  await field.fill('')
  await expect.element(page.getByRole('button', { name: /智能体3/ })).toBeVisible()
  await search()
  // Changing the range must empty the field too, although nobody typed in it.
  await page.getByText('我的智能体', { exact: true }).first().click()
  await expect.element(field).toHaveValue('')
})
