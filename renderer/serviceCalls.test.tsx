/*
 * Checks what the service calls send and how they join or give up their answers, with `fetch`
 * replaced by a mock. Most calls go through one table that compares the address and the body of
 * the last request. The other tests give the mock answers of their own, to see lists merged, a
 * failure in one of two requests, and an abort. The mock is shared, so it gets its plain answer
 * before each test and is emptied after it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { genOutlineAdvanced, getPptModelParameter, tempSaveAdvanced } from './slides/slidesApi'
import { getAppSacnCode } from './account/signIn/signInApi'
import { getBotMarketList } from './agents/agentsApi'
import {
  getChatHistoryTreeList,
  getNormalChatInfo,
  getOriginDialog,
  restartDialog,
} from './conversationList/conversationsApi'
import { getNormalAndBotMixList } from './conversationList/conversationLists'
import { saveFileTaskMap, saveUploadFile } from './uploads/uploadsApi'
import { transPluginDetect, transPluginResp } from './conversation/answersApi'

const fetched = vi.fn<typeof fetch>()
const origin = 'http://127.0.0.1:8787/'
const answer =
  (data?: unknown): typeof fetch =>
  async (_address, init) => {
    // The pause lets a caller abort right after asking. The answer then fails like that of a real
    // `fetch`, instead of arriving all the same.
    await Promise.resolve()
    init?.signal?.throwIfAborted()
    return Response.json({ code: 0, data })
  }

beforeEach(() => {
  vi.stubGlobal('fetch', fetched)
  fetched.mockImplementation(answer())
})
afterEach(() => {
  vi.unstubAllGlobals()
  fetched.mockReset()
})

/**
 * Forms can't be compared by their content as they are. As plain objects they can, but their
 * numbers have become texts: 7 is expected as '7'. JSON bodies are texts already and stay so.
 */
const readable = (body: unknown) =>
  body instanceof FormData || body instanceof URLSearchParams ? Object.fromEntries(body) : body

const paging = { searchValue: '', pageIndex: 1, pageSize: 45, botType: 25 }
const parameters = { chatId: 7 } as Parameters<typeof getPptModelParameter>[0]

// Each row has a name, a call, the address after the origin and the body, which is left out where
// none is sent. The free text shows a limit: of its 80 letters, 12 times 4 and 2 more arrive, so
// 50, counted before they are encoded.
test.each<[string, () => Promise<unknown>, string, unknown?]>([
  ['an id in the path', () => getChatHistoryTreeList('a/b'), 'zidezeze/u/chat_history/all/a%2Fb'],
  ['a query on a POST', () => getAppSacnCode('a+b'), 'zidezeze-laptop/login/scan/uids?fd=a%2Bb'],
  ['multipart', () => restartDialog(7), 'zidezeze/u/chat/restart', { chatId: '7' }],
  [
    'a form',
    () => transPluginResp({ chatId: 7, reqId: 8, from: 'cn', to: 'en' }),
    'zidezeze/trans_plugin/trans_resp',
    { chatId: '7', reqId: '8', from: 'cn', to: 'en' },
  ],
  [
    'the beginning of a free text',
    () => transPluginDetect('a&b#'.repeat(20)),
    `zidezeze/trans_plugin/detect?text=${'a%26b%23'.repeat(12)}a%26`,
  ],
  [
    'the answer wins over the question',
    () => getNormalChatInfo({ normalSid: 's', normalReqId: 'r' }),
    'zidezeze/recommend_bot_chat/normal_chat?normalSid=s',
  ],
  [
    'activities have their own list',
    () => getBotMarketList(paging),
    'zidezeze/bot/activity/page',
    JSON.stringify(paging),
  ],
  [
    'a draft without a template',
    () => tempSaveAdvanced(parameters, 7),
    'zidezeze-longcontext/aiPpt/saveOutlineDispose?chatId=7',
    '{"chatId":7}',
  ],
  [
    'an outline, which has no time limit',
    () => genOutlineAdvanced({} as Parameters<typeof genOutlineAdvanced>[0]),
    'zidezeze-longcontext/aiPpt/advanceCreateOutline?__requestKey=genOutline',
    '{}',
  ],
  [
    'a deck with the default template',
    () => getPptModelParameter(parameters),
    'zidezeze-longcontext/aiPpt/advanceCreatePpt?chatId=7',
    '{"chatId":7,"templateId":203}',
  ],
])('%s', async (_why, ask, address, body) => {
  await ask()
  const [sentTo, init] = fetched.mock.lastCall ?? []
  expect([sentTo, readable(init?.body)]).toEqual([origin + address, body])
})

test('without an origin nothing is asked', async () => {
  expect(await getOriginDialog({ normalSid: '', normalReqId: '' })).toBeUndefined()
  // The mock is reset after each test, so no request from the table above is counted here.
  expect(fetched).not.toHaveBeenCalled()
})

test('both kinds of conversations come newest first, or none at all', async () => {
  const old = { id: 1, updateTime: '2025-01-01 10:00:00' }
  const recent = { id: 2, updateTime: '2025-02-01 10:00:00' }
  const isMixed = (address: unknown) => String(address).endsWith('all-chat-list')
  // The mixed list holds the recent conversation and the other one the old, so the right order
  // can't come from joining the two in either way by chance of equal times.
  fetched.mockImplementation((address, init) => answer([isMixed(address) ? recent : old])(address, init))
  expect(await getNormalAndBotMixList()).toEqual({ mixedList: [recent, old], chatList: [old], botList: [recent] })

  // the older of two readers gets what the newer one is told
  const [first, second] = await Promise.all([getNormalAndBotMixList(), getNormalAndBotMixList()])
  // The first is compared with the second, and the second with the full lists, so neither of two
  // calls at once may end up empty.
  expect([first, second]).toEqual([second, { mixedList: [recent, old], chatList: [old], botList: [recent] }])

  vi.spyOn(console, 'error').mockImplementation(vi.fn())
  // One request fails as it does without a network while the other succeeds. Half a list would
  // look complete, so all three are expected empty.
  fetched.mockImplementation((address, init) =>
    isMixed(address) ? Promise.reject(new TypeError()) : answer([old])(address, init),
  )
  expect(await getNormalAndBotMixList()).toEqual({ mixedList: [], chatList: [], botList: [] })
})

test('only the latest save of a file can be given up', async () => {
  const file = { fileName: 'a.pdf', fileSize: 1, fileUrl: 'http://store.test/a', fileBusinessKey: 'k' }
  // Filled as soon as `fetch` is called, since a promise runs its function at once. Until then it
  // does nothing.
  let finishFirst = (_response: Response): void => {}
  fetched.mockImplementationOnce(() => new Promise((resolve) => (finishFirst = resolve)))
  const first = saveUploadFile(file, 'uid')
  // Ends only by an abort. Its own error says 'aborted', so the message expected below must come
  // from the reason given to `abort`.
  fetched.mockImplementationOnce(
    (_address, init) =>
      new Promise((_resolve, reject) => init?.signal?.addEventListener('abort', () => reject(new Error('aborted')))),
  )
  const second = saveUploadFile(file, 'uid')
  // Both saves use the same key, and the map has the later one under it.
  saveFileTaskMap.get('uid')?.abort('Operation canceled by the user.')
  await expect(second).rejects.toThrow('Operation canceled by the user.')
  // The first save is answered after the abort and still yields its id, so the abort didn't reach
  // it.
  finishFirst(Response.json({ code: 0, data: { fileId: 5 } }))
  expect(await first).toBe(5)
})
