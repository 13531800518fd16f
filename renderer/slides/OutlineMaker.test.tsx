/*
 * Drives the maker without any component, through its public methods, and checks its state, its
 * files, the messages and the requests. `fetch`, `window.open` and the message popups are
 * replaced, so a test sets the reply with `answer` and counts requests with `asked`. Replies can
 * be changed between steps, which is how one maker meets a failure and then a success. Makers are
 * mostly ended by the test that opened them, and what outlasts `end` is itself tested at the
 * bottom.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { isAnswering } from '../conversationList'
import { popups } from '../shell/popups'
import { OutlineMaker } from './OutlineMaker'
import { templateAtom } from './template'
import { getDefaultStore } from 'jotai'

const fetched = vi.fn<typeof fetch>()
const opened = vi.fn<typeof window.open>()
/**
 * Stands for errors and warnings alike, so a count of its calls covers both.
 */
const told = vi.fn<() => ReturnType<typeof popups.message.error>>()
const outline = { id: 7, title: '夜市', chapters: [{ id: 1, chapterTitle: '一', chapterContents: [] }] }

beforeEach(() => {
  vi.stubGlobal('fetch', fetched)
  vi.stubGlobal('open', opened)
  for (const kind of ['error', 'warning'] as const) vi.spyOn(popups.message, kind).mockImplementation(told)
  // The template is kept in jotai's default store and not in the maker, so it is set from outside.
  getDefaultStore().set(templateAtom, 205)
})
afterEach(() => {
  vi.unstubAllGlobals()
  // The mocks are shared by all tests here: without this, calls and replies of one would count in
  // the next.
  vi.resetAllMocks()
})

/**
 * Builds a new response for each request, because a body can be read only once.
 */
const answer = (data: unknown, code = 0): void =>
  void fetched.mockImplementation(() => Promise.resolve(Response.json({ code, data })))
/**
 * `Request` makes a full address of whatever `fetch` was given, so relative ones can be searched
 * as well.
 */
const asked = (call: string): number =>
  fetched.mock.calls.filter(([address]) => new Request(address).url.includes(call)).length
const begin = (): OutlineMaker =>
  OutlineMaker.ofReport({ chatId: 3, title: '夜市', link: 'https://a.example/report.md' })
const step = (maker: OutlineMaker) => maker.state.getState().process

test('while an outline is written nothing else is asked; closing ends it, and nothing comes later', async () => {
  let reply = (_response: Response): void => {}
  fetched.mockImplementation(() => new Promise((resolve) => (reply = resolve)))
  const maker = begin()
  const writing = maker.goOn()
  expect([step(maker), isAnswering()]).toEqual(['outline', true])
  // `reply` does nothing until `fetch` has been called and put the real resolver there. Answering
  // earlier would leave `writing` pending for good.
  await vi.waitFor(() => expect(fetched).toHaveBeenCalled())
  maker.end()
  expect(isAnswering()).toBe(false)
  // The reply arrives after the end and is a good one, so only the maker itself can keep it from
  // becoming a deck.
  reply(Response.json({ code: 0, data: outline }))
  await writing
  expect(maker.state.getState().deck).toBeUndefined()
  expect([step(maker), told.mock.calls.length]).toEqual(['asking', 0])
})

test('a failure leads back to the templates, another template to the changed outline', async () => {
  const maker = begin()
  answer(null, 500)
  await maker.goOn()
  expect(step(maker)).toBe('select-template')
  expect(told).toHaveBeenCalledWith('解析异常，请重试')

  answer(outline)
  await maker.goOn()
  maker.change(() => ({ titles: { title: '改过', subTitle: '' } }))
  maker.goBack()
  await maker.goOn()
  expect(step(maker)).toBe('edit-outline')
  expect(maker.state.getState().deck?.titles.title).toBe('改过')
  // One request failed and one succeeded; the third `goOn` found the deck still there and asked
  // for nothing, which is why the changed title survived.
  expect(asked('advanceCreateOutline')).toBe(2)
  maker.end()
})

test('the deck of a thesis takes one reference file, any other three', async () => {
  const maker = begin()
  answer(outline)
  await maker.goOn()
  const names = () => maker.files.files.getState().map(({ name }) => name)
  const add = (name: string) => maker.addFiles([new File(['x'], name)])
  add('二.md')
  expect(names()).toEqual(['夜市', '二.md'])
  // Back to the report alone, which already fills the single place a thesis has. The next file is
  // refused and the list stays as it is.
  maker.files.remove(maker.files.files.getState()[1]!.id)
  maker.change(({ askParamsCopy }) => ({ askParamsCopy: { ...askParamsCopy, taskType: 'thesis_defense' } }))
  add('三.md')
  expect(names()).toEqual(['夜市'])
  maker.end()
})

test('a deck is made once and opened; one without an id has failed, and everything is still there', async () => {
  const maker = begin()
  answer(outline)
  await maker.goOn()
  answer('')
  expect(await maker.generate()).toBe(false)
  expect(told).toHaveBeenCalledWith('生成失败，请重试')
  expect(maker.state.getState()).toMatchObject({ process: 'edit-outline', isGenerating: false })

  answer('a&b')
  // The second call comes while the first is under way: it answers false and sends nothing. With
  // the failed try before, that makes two requests.
  expect(await Promise.all([maker.generate(), maker.generate()])).toEqual([true, false])
  expect(asked('advanceCreatePpt')).toBe(2)
  expect(opened.mock.calls.map(([address]) => address)).toEqual([
    expect.stringMatching(/\/ppt\?id=a%26b&from=ondrel&generate=1$/),
  ])

  // A request that never settles keeps the added text uploading, and `generate` refuses for as
  // long as that lasts.
  fetched.mockImplementation(() => new Promise(() => {}))
  maker.addText('a/b')
  expect(await maker.generate()).toBe(false)
  expect(told).toHaveBeenLastCalledWith('文件正在上传，请稍后再试')
  maker.end()
})

// Four makers are opened on the same stored outline, one after the other. The first leaves changed
// texts behind, the second a file, and the third must find both. Once it has saved, the fourth
// starts from `stored` again, an object this test never alters, so the old title shows that
// nothing was left waiting.
test('what was changed in a stored outline waits there until it is stored', async () => {
  const stored = { outline: { title: '夜市', chapters: outline.chapters } }
  const open = (): OutlineMaker => OutlineMaker.ofStored(9, stored)
  const titleOf = (maker: OutlineMaker) => maker.state.getState().deck?.titles.title
  const first = open()
  first.change(() => ({ titles: { title: '改过', subTitle: '' } }))
  // Changes only one field: the title changed just before has to stay.
  first.change(() => ({ aiRemark: 'long' }))
  first.end()
  const withFile = open()
  withFile.files.put([{ name: '摊位.md', stored: 'https://a.example/1', status: 'ready' }])
  withFile.end()
  const second = open()
  expect(second.state.getState().deck).toMatchObject({ titles: { title: '改过' }, aiRemark: 'long' })
  expect(second.files.stored).toEqual(['https://a.example/1'])
  answer(null)
  // Saving reports success, a kind of message the common setup doesn't replace.
  vi.spyOn(popups.message, 'success').mockImplementation(told)
  await second.save()
  second.end()
  expect(titleOf(open())).toBe('夜市')
})
