// against the local service: it can read what was encrypted
import { afterAll, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { development } from '../../../shared/config/configuration'
import { type LocalService, startLocalService } from '../../../tests/localService'
import type { EditorServices } from './createVedrixServices'

/**
 * Vitest moves `vi.mock` above the imports, so the function that its factory uses has to be
 * hoisted as well.
 */
const told = vi.hoisted(() => vi.fn())
vi.mock('./editorMessage', () => ({ editorMessage: { error: told } }))

/**
 * 24 hex digits, the form that `isFileId` accepts.
 */
const FILE = '0123456789abcdef01234567'
let service: LocalService
let services: EditorServices

beforeAll(async () => {
  service = await startLocalService()
  // The configuration has to stand before the services are loaded, hence the import at run time
  // below instead of one at the top.
  vi.stubGlobal('window', { desktopConfiguration: development(service.origin).pages })
  const { createVedrixServices } = await import('./createVedrixServices')
  const baseParam = { chatId: 7, sid: '回答', ssoSessionId: 'identity' }
  services = createVedrixServices({ businessId: 1001, baseParam })
})
// The services and the module's cached public key live on from test to test; faults and counted
// notices don't.
beforeEach(async () => {
  await service.control.clearFaults()
  told.mockClear()
})
afterAll(() => service.stop())

const requests = (path: string) => service.control.requests(`vedrix/${path}`)

test('tells the service about the conversation, encrypted; as it is only while the service has no key', async () => {
  const article = services.apiFactory.getArticleService()
  // Without a key the first article call sends its fields merely encoded. The failure isn't
  // cached, so the calls after it ask for the key again.
  await service.control.fail({ path: 'vedrix/encryption/public-key', status: 500, times: 1 })
  await article.getArticle({ fileId: FILE })
  await Promise.all([services.chatApiService.getChatHistory(7), article.getArticle({ fileId: FILE })])

  const fields = { chatId: 7, sid: '回答', ssoSessionId: 'identity' }
  expect((await requests(`article/file/${FILE}`)).map(({ baseParam }) => baseParam)).toEqual([
    { isEncrypted: false, fields },
    { isEncrypted: true, fields },
  ])
  // Two for three calls: the one that failed, and one that the two simultaneous calls share
  // through `onItsWay`.
  expect(await requests('encryption/public-key')).toHaveLength(2)
  // `sid` joins the address of the history call alone; its characters outside ASCII must arrive
  // whole there, too.
  const [history] = await requests('chat/history/chain')
  expect(history?.fields).toMatchObject({ chatId: ['7'], sid: ['回答'] })
})

test('a key that is of no use costs one call its header, and the next call asks for another', async () => {
  const load = () => services.apiFactory.getArticleService().getArticle({ fileId: 'unusable-key' })
  // the key of the test before has run out
  vi.setSystemTime(Date.now() + 3_600_000)
  // Without fake timers `setSystemTime` changes just the date, so delays and time limits run on as
  // usual. This brings the real date back.
  onTestFinished(() => void vi.useRealTimers())
  // Base64, but no public key: the import in `hybridEncrypt` rejects, `writeBaseParam` forgets the
  // key and answers nothing, and the header is left out. The second call then fetches a key that
  // works.
  await service.control.fail({ path: 'vedrix/encryption/public-key', code: 200, data: { publicKey: 'AAAA' }, times: 1 })
  await load()
  await load()
  const sent = await requests('article/file/unusable-key')
  expect(sent.map(({ headers }) => 'x-auth-baseparam' in headers)).toEqual([false, true])
})

const stream = (onEvent: (event: unknown) => void = () => {}, signal = new AbortController().signal) =>
  services.chatApiService.sendChatMessage({ chatId: 7, content: '问' }, onEvent, signal)

/** The next stream brings this body; all other calls reach the service. */
function answerWith(body: BodyInit | null): void {
  // Kept before the spy takes its place; calling `fetch` inside the fake would lead back to the
  // fake.
  const send = fetch
  const fake = vi.spyOn(globalThis, 'fetch')
  fake.mockImplementation((address, init) =>
    init?.method === 'POST' ? Promise.resolve(new Response(body)) : send(address, init),
  )
  onTestFinished(() => fake.mockRestore())
}

// All of these come with HTTP 200, so the reason has to be found in the body. With no record read,
// the whole text is tried as an envelope: its message counts first, then its code. If it is no
// envelope, refuses nothing or is missing, the general notice stands.
test.each([
  ['a refusal', '{"code":20001,"message":"今日次数已用完"}', '今日次数已用完'],
  ['a refusal without words', '{"code":401,"message":""}', '请求失败 (401)'],
  ['an envelope that refuses nothing', '{"code":200,"message":"ok"}', '服务没有给出回答'],
  ['no event', ': waiting\n\ndata: [DONE]\n\n', '服务没有给出回答'],
  ['no body', null, '服务没有给出回答'],
])('a stream fails with its reason: %s', async (_what, body, notice) => {
  answerWith(body)
  await expect(stream()).rejects.toMatchObject({ notice })
})

test('each line of a stream is a record, wherever its pieces end', async () => {
  const bytes = new TextEncoder().encode(
    'data:{"n":"一"}\ndata: {"n":2}\r\n\r\nid: 1\ndata: {\ndata: {"n":3}\ndata: {"n":4}',
  )
  const pieces = new ReadableStream({
    start(body) {
      // Byte by byte, even the three bytes of "一" come apart, and so does "\r\n". The decoder has
      // to hold back unfinished characters, and the parser unfinished lines.
      for (const byte of bytes) body.enqueue(Uint8Array.of(byte))
      body.close()
    },
  })
  answerWith(pieces)
  const events: unknown[] = []
  await stream((event) => events.push(event))
  // The lone "{" can't be parsed and is passed over without spoiling the line after it, since
  // doubled line breaks make each line an event of its own. The 4 is missing because its line
  // never ends.
  expect(events).toEqual([{ n: '一' }, { n: 2 }, { n: 3 }])
})

test('a stream that can be stopped ends at the time limit, too', async () => {
  const clock = new AbortController()
  // A clock in the test's hand replaces the real limit of ten minutes. `stream` brings a signal of
  // its own, so this also shows that `prepare` joins the two.
  const limit = vi.spyOn(AbortSignal, 'timeout').mockReturnValue(clock.signal)
  onTestFinished(() => limit.mockRestore())
  await service.control.fail({ path: 'vedrix/article/v1/chat/completions', wait: 60_000 })
  const answer = stream()
  await expect.poll(() => limit.mock.calls).toEqual([[600_000]])
  // The name of the reason decides: "TimeoutError" becomes code -3, while another reason would
  // become -2. The caller's own signal is still open, so the stream rejects instead of ending
  // quietly.
  clock.abort(new DOMException('', 'TimeoutError'))
  await expect(answer).rejects.toMatchObject({ code: -3, notice: '请求超时' })
})

test('tries again without an answer, and tells the user once', async () => {
  const save = (mayRepeat?: () => Promise<boolean>) =>
    services.apiFactory.getArticleService().saveArticle({ fileId: FILE, title: '', content: '' }, mayRepeat)
  await service.control.fail({ path: 'vedrix/article/file/update', drop: true, times: 1 })
  // A refusal inside the envelope is an answer: it resolves and isn't tried again, unlike the
  // dropped connection before it.
  await service.control.fail({ path: 'vedrix/article/file/update', code: 500, desc: '服务繁忙', times: 1 })
  expect(await save()).toMatchObject({ code: 500, message: '服务繁忙' })
  const sent = await requests('article/file/update')
  // The id is chosen in `prepare`, once before the attempts begin, so the repeated request carries
  // the same one.
  expect(new Set(sent.map(({ headers }) => headers['x-request-id'])).size).toBe(1)
  expect([sent.length, told.mock.calls.length]).toEqual([2, 1])

  await service.control.fail({ path: 'vedrix/article/file/update', status: 502 })
  await expect(save()).rejects.toMatchObject({ code: -1, message: 'HTTP 502: Bad Gateway' })
  // The counts run on from above: one attempt and three repeats make 2 + 4 = 6 requests, with a
  // single notice after the last.
  expect([(await requests('article/file/update')).length, told.mock.calls.length]).toEqual([6, 2])

  await expect(save(async () => false)).rejects.toMatchObject({ code: -1 })
  // `mayRepeat` refuses before the first repeat, so one request is added and no notice.
  expect([(await requests('article/file/update')).length, told.mock.calls.length]).toEqual([7, 2])
})

test('a call that was given up is neither repeated nor told', async () => {
  await service.control.fail({ path: 'vedrix/attachment/upload', wait: 60_000 })
  const giveUp = new AbortController()
  const upload = services.attachmentApiService.uploadAttachment(new File(['文字'], 'a.txt'), {
    chatId: 7,
    uid: 0,
    abortSignal: giveUp.signal,
  })
  // Waits until the upload has reached the service, so that a request under way is given up and
  // not one still being prepared.
  await expect.poll(() => requests('attachment/upload')).toHaveLength(1)
  giveUp.abort()
  await expect(upload).rejects.toMatchObject({ code: -2 })
  // The call has rejected by now, so its loop of attempts is over and the count is final.
  expect(await requests('attachment/upload')).toHaveLength(1)
  expect(told).not.toHaveBeenCalled()
})

test.each([
  ['a file of this computer', 'file:///etc/hostname'],
  ['a page in its own address', 'data:text/html,text'],
])('takes in nothing from %s', async (_why, address) => {
  await expect(services.attachmentApiService.uploadFromUrl(address, { chatId: 7, uid: 0 })).rejects.toThrow('网络地址')
})

test('an article that is streamed is, word for word, what its file holds then', async () => {
  await service.control.setSpeed(500)
  const { ssoSessionId, account_id } = await service.control.signIn('13900000000')
  const cookie = `ssoSessionId=${ssoSessionId};account_id=${account_id}`
  const send = fetch
  // as the host does
  vi.stubGlobal('fetch', (address: string, init: RequestInit = {}) =>
    send(address, { ...init, headers: { ...(init.headers as Record<string, string>), cookie } }),
  )
  const created = await fetch(`${service.origin}/zidezeze-laptop/u/chat-list/v1/create-chat-list`, { method: 'POST' })
  const { id: chatId } = ((await created.json()) as { data: { id: number } }).data
  const { createApiServiceFactory } = await import('./createVedrixServices')
  // Made without `createVedrixServices`, so that the clients belong to the chat just created and
  // not to the made-up conversation of the tests above.
  const factory = createApiServiceFactory({ baseParam: { chatId, ssoSessionId } })

  const ask = async (content: string) => {
    const article: { text?: string; fileId?: string } = {}
    await factory.getChatService().sendMessage(
      { chatId, content },
      {
        currentMessages: [],
        onMessage: () => {},
        article: {
          streamTitle: () => {},
          streamText: () => {},
          // Notes the text and file id with which the stream ends, to be compared with what the
          // service has stored.
          endStream: (text, fileId) => void Object.assign(article, { text, fileId }),
        },
      },
    )
    return article
  }
  const stored = async (fileId = '') => (await factory.getArticleService().getArticle({ fileId })).data
  // Asked one after the other, as the second `await` starts when the first is done. The versions
  // checked below belong to separate files.
  const [one, other] = [await ask('写一篇灯会'), await ask('先建文件')]
  expect(await stored(one.fileId)).toMatchObject({ title: '灯会', content: one.text, version: 1 })
  expect(await stored(other.fileId)).toMatchObject({ content: other.text, version: 2 })
  const next = await ask('接着写')
  // No file id is passed along, yet the text goes on in the latest file, whose version rises from
  // 2 to 3.
  expect(next.fileId).toBe(other.fileId)
  expect(await stored(next.fileId)).toMatchObject({ content: next.text, version: 3 })
  // Neither this question nor the next brings a text or a file id, so the file before them remains
  // the one that the history leads to at the end.
  expect(await ask('附上表格')).toEqual({})
  expect(await ask('模拟出错')).toEqual({ text: undefined, fileId: undefined })

  const { findEditorFileId } = await import('../panel/messageList')
  const { messages } = await factory.getChatService().getChatHistory(chatId)
  // Five questions, with two messages for each, the failed one included.
  expect(messages).toHaveLength(10)
  expect(findEditorFileId(messages)).toBe(other.fileId)
})
