/*
 * Plays out what can happen between one open article, its unsent saves and a service that other
 * desks write to as well. Requests are held until a test releases them by name, so each test sets
 * the order in which answers arrive, and the list of waiting ones shows what was sent. Time is
 * faked, and the user's decisions are mocks on the writer. The saves outlive an editor: opening a
 * second one in a test keeps them, as happens when the user closes a document and comes back.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ArticleRecord, ArticleService, ArticleToSave, EditorApiResponse } from '../records'
import { ArticleSaves } from './ArticleSaves'
import { FakeSheet } from './FakeSheet'
import { OpenArticle, type Writer } from './OpenArticle'

/**
 * The first letter is enough to tell the files apart in the names of requests, such as "get a".
 */
const A = 'a'.repeat(24)
const B = 'b'.repeat(24)

/** Holds every request until the test lets it go. @param files their texts, with formatting */
function createService(files: Record<string, string>) {
  const times: Record<string, number> = {}
  const write = (fileId: string, text: string): { uploadTime: number } => {
    files[fileId] = text
    // A file not written yet is read with the time 1, so its first write gets 2, the next 3. A
    // changed time is how a text from elsewhere is noticed.
    return { uploadTime: (times[fileId] = (times[fileId] ?? 1) + 1) }
  }
  const waiting: { what: string; answer: (how?: 'refused' | 'failed') => void }[] = []
  // act runs when the request is answered, not when it is made. A read thus returns what the file
  // holds at its release, and a save that is refused or fails writes nothing.
  const hold = <T>(what: string, act: () => T) =>
    new Promise<EditorApiResponse<T>>((resolve, reject) => {
      const answer = (how?: string): void => {
        if (how === 'failed') reject(new Error('no network'))
        else if (how === 'refused') resolve({ code: 500, message: 'no' })
        else resolve({ code: 200, message: '', data: act() })
      }
      waiting.push({ what, answer })
    })
  const service: ArticleService = {
    getArticle: ({ fileId }) =>
      hold(`get ${fileId[0]}`, () => ({
        title: fileId[0],
        content: files[fileId]?.replaceAll(/ \*\d+/g, ''),
        richContent: files[fileId],
        uploadTime: times[fileId] ?? 1,
      })),
    // The name contains the formatted text, so a test that waits for a save also checks what is
    // sent.
    saveArticle: ({ fileId, content, richContent = content }: ArticleToSave) =>
      hold(`save ${fileId[0]} ${richContent}`, () => write(fileId, richContent)),
    uploadArticleToOss: () => hold('upload', () => null),
  }
  // Waits until a request of this name has been made, takes the first such one out of the list and
  // answers it. The others stay held, so answers can come in any order.
  const next = async (what: string, how?: 'refused' | 'failed'): Promise<void> => {
    await vi.waitFor(() => expect(waiting.map((one) => one.what)).toContain(what))
    const [request] = waiting.splice(
      waiting.findIndex((one) => one.what === what),
      1,
    )
    request!.answer(how)
    // Moves no time, but lets the promises that follow from the answer run before the test goes
    // on.
    await vi.advanceTimersByTimeAsync(0)
  }
  return { service, next, waiting, files, write }
}

let sheet: FakeSheet
let saves: ArticleSaves
let server: ReturnType<typeof createService>
let article: OpenArticle
const writer = {
  pause: vi.fn<Writer['pause']>(),
  agreesToLose: vi.fn<Writer['agreesToLose']>(),
  offer: vi.fn<Writer['offer']>(),
  prefersOwn: vi.fn<Writer['prefersOwn']>(),
  tellReplaced: vi.fn(),
}

/**
 * Makes a blank sheet and a new article on the same saves, like an editor that is opened after
 * another one was closed.
 */
function openEditor(): void {
  sheet = new FakeSheet()
  // The service is looked up at each call.
  article = new OpenArticle(sheet, () => server.service, writer, saves)
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // The mocks are shared by all tests, so answers and calls of the one before have to go.
  writer.pause.mockReset()
  writer.agreesToLose.mockReset()
  writer.offer.mockReset()
  writer.prefersOwn.mockReset()
  server = createService({ [A]: 'old A', [B]: 'old B' })
  saves = new ArticleSaves(undefined, undefined, undefined, writer.pause)
  openEditor()
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/**
 * Opening is not awaited here: it waits for the very request that the next line releases, and the
 * test would hang.
 */
const open = async (fileId: string): Promise<void> => {
  void article.open(fileId)
  await server.next(`get ${fileId[0]}`)
}

// Saving an empty or half-loaded sheet would put that over the stored text. Null tells that there
// was nothing to store, and the empty list that nothing was sent.
test('a document that loads or failed to load is never saved', async () => {
  void article.open(A)
  expect(await article.save()).toBeNull()
  await server.next('get a', 'failed')
  expect(article.state.phase).toBe('failed')
  expect(await article.save()).toBeNull()
  expect(server.waiting).toEqual([])
  void article.retry()
  await server.next('get a')
  expect(sheet.read().content).toBe('old A')
})

test('of two documents opened quickly the second one stays, however late the first one comes', async () => {
  void article.open(A)
  // The first read has to be on its way before the second document is asked for, or there would be
  // no late answer to test.
  await vi.waitFor(() => expect(server.waiting).toHaveLength(1))
  void article.open(B)
  await server.next('get b')
  // A's text arrives when B is already shown. It must neither replace B nor change the file that
  // the next save goes to.
  await server.next('get a')
  sheet.type('new B')
  void article.save()
  await server.next('save b new B')
  expect(server.files).toEqual({ [A]: 'old A', [B]: 'new B' })
})

// The read of B doesn't wait for the save of A, so both are on their way together. The text is
// taken from the sheet before B replaces it.
test('what was typed is saved under its own file before another one opens', async () => {
  await open(A)
  sheet.type('new A')
  void article.open(B)
  await server.next('get b')
  await server.next('save a new A')
  expect(sheet.read().content).toBe('old B')
  expect(server.files[A]).toBe('new A')
})

test('saves never overtake each other: the newest text is the last', async () => {
  await open(A)
  // "one" is sent at once. "two" waits behind it and is replaced by "three", so two saves are sent
  // instead of three.
  for (const text of ['one', 'two', 'three']) {
    sheet.type(text)
    void article.save()
  }
  await server.next('save a one')
  await server.next('save a three')
  expect(server.waiting).toEqual([])
  expect(article.isUnsaved).toBe(false)
})

test.each(['failed', 'refused'] as const)('a save that %s leaves the text unsaved and is tried again', async (how) => {
  await open(A)
  sheet.type('new A')
  void article.save()
  await server.next('save a new A', how)
  expect(article.state.save).toBe('failed')
  expect(article.isUnsaved).toBe(true)
  // Leaving tries the save again, but reads first. After the second failure the text is kept, and
  // within 30 seconds the next try begins with another read.
  article.leave()
  await server.next('get a') // somebody else may have written meanwhile
  await server.next('save a new A', how)
  await vi.advanceTimersByTimeAsync(30_000)
  await server.next('get a')
  await server.next('save a new A')
  expect(server.files[A]).toBe('new A')
})

test('a save is not repeated over what another desk has stored meanwhile: the user chooses', async () => {
  let stored: ArticleRecord = { title: '', content: 'old A', uploadTime: 1 }
  const answer = <T>(data: T) => ({ code: 200, message: '', data })
  const service: ArticleService = {
    ...server.service,
    getArticle: async () => answer(stored),
    // The other desk writes while the first attempt goes unanswered. The service then asks
    // mayRepeat, which has to say no here, as repeating would overwrite that text.
    saveArticle: async (text, mayRepeat) => {
      stored = { title: '', content: 'of another desk', uploadTime: 2 }
      if (mayRepeat && !(await mayRepeat())) throw new Error('no answer')
      stored = { ...text, uploadTime: 3 }
      return answer({ uploadTime: 3 })
    },
  }
  article = new OpenArticle(sheet, () => service, writer, saves)
  writer.prefersOwn.mockResolvedValue(false)
  await article.open(A)
  sheet.type('new A')
  await article.save()
  // The question to the user follows the failed save, so it needs a further turn of the promises.
  await vi.advanceTimersByTimeAsync(0)
  expect(writer.prefersOwn).toHaveBeenCalledOnce()
  expect([stored.content, sheet.read().content]).toEqual(['of another desk', 'of another desk'])
})

// The service still has "old A", but the failed text is kept in the saves and is shown on top of
// what was read.
test('a document opens with the text that could not be stored, not with the older one', async () => {
  await open(A)
  sheet.type('new A')
  void article.open(B)
  await server.next('save a new A', 'failed')
  await server.next('get b')
  void article.open(A)
  await server.next('get a')
  expect(sheet.read().content).toBe('new A')
})

test('the save of a closed editor that gets no answer is not the next one’s, and holds up no document', async () => {
  await open(A)
  sheet.type('new A')
  article.leave()
  openEditor()
  // The held save belongs to the editor that was closed: the new one has nothing unsaved, yet
  // knows that something still waits.
  expect([article.isUnsaved, article.hasWaitingSaves]).toEqual([false, true])
  article.suggest(A)
  await server.next('get a')
  expect([sheet.read().content, sheet.isEditable]).toEqual(['new A', true])
})

test('a document is read again if its waiting text was stored while it loaded', async () => {
  await open(A)
  sheet.type('new A')
  void article.open(A)
  await server.next('save a new A')
  // The read was asked for while the save was on its way, so its answer may be older than the
  // saved text. Only a second read can be relied on, and the phase stays loading until then.
  await server.next('get a') // may have been read before that
  expect(article.state.phase).toBe('loading')
  await server.next('get a')
  expect(sheet.read().content).toBe('new A')
})

test('what is unchanged, or was changed back, is not sent, and closing asks nothing', async () => {
  await open(A)
  sheet.type('new A')
  // The text is compared with the stored one, so typing it back leaves nothing to save, and
  // neither closing nor leaving sends a request.
  sheet.type('old A')
  expect(await article.mayClose()).toBe(true)
  article.leave()
  expect([server.waiting, writer.agreesToLose.mock.calls]).toEqual([[], []])
})

// The ids come from a save, and that save carries the text just read from the service. Sending the
// sheet's "old A" instead would undo the other tab's work.
test('the ids for an export are got without storing the sheet’s text over a newer one', async () => {
  await open(A)
  server.files[A] = 'of another tab'
  const fetching = article.fetchIds()
  await server.next('get a')
  await server.next('save a of another tab')
  expect(await fetching).toBe(true)
})

test('closing asks when a save gets no answer; a later text doesn’t overtake the one that was given up', async () => {
  await open(A)
  sheet.type('given up')
  writer.agreesToLose.mockResolvedValue(true)
  const closing = article.mayClose()
  // The save is held, so after five seconds the user is asked whether to close without it.
  await vi.advanceTimersByTimeAsync(5_000)
  expect([await closing, writer.agreesToLose.mock.calls]).toEqual([true, [['notSaved', 'closing']]])
  article.leave()
  openEditor()
  await open(A)
  sheet.type('later')
  void article.save()
  // The one request is still the save that was given up. Sent now, "later" could arrive first and
  // then be overwritten by the older text.
  expect(server.waiting).toHaveLength(1)
  writer.prefersOwn.mockResolvedValue(true)
  await server.next('save a given up')
  await server.next('get a') // the later text hasn't grown from it
  expect(writer.prefersOwn).toHaveBeenCalledOnce()
  await server.next('save a later')
})

// The plain content is "old A" before and after; the mark in richContent alone makes it a change.
test('formatting alone is stored, also after a save that was refused', async () => {
  await open(A)
  sheet.type('old A *1')
  void article.save()
  await server.next('save a old A *1', 'refused')
  void article.save()
  await server.next('get a')
  await server.next('save a old A *1')
  expect(article.isUnsaved).toBe(false)
})

test('a text that is stored elsewhere and is the same takes no file out of the sheet, and is no news later', async () => {
  await open(A)
  sheet.isUploading = true
  // Writes the same words again, which moves the time from 1 to 2. No question follows and the
  // upload goes on.
  server.write(A, 'old A')
  void article.readAgain()
  await server.next('get a')
  expect([sheet.isUploading, writer.prefersOwn.mock.calls]).toEqual([true, []])
  sheet.type('new A')
  void article.save()
  // Sent without a read before it or a question: the newer time has been taken over along with the
  // equal text.
  await server.next('save a new A')
})

test('who comes back to a document after a minute is asked before a text from elsewhere is replaced', async () => {
  await open(A)
  // Fifty seconds after opening, and again after the first save, a save goes out directly. After a
  // further 70 seconds it begins with a read, which finds the other desk's text before "three" can
  // replace it.
  await vi.advanceTimersByTimeAsync(50_000)
  sheet.type('one')
  void article.save()
  await server.next('save a one')
  await vi.advanceTimersByTimeAsync(50_000)
  sheet.type('two')
  void article.save()
  await server.next('save a two') // who writes on waits for no further call
  await vi.advanceTimersByTimeAsync(70_000)
  server.write(A, 'of another desk')
  sheet.type('three')
  writer.prefersOwn.mockResolvedValue(false)
  void article.save()
  await server.next('get a')
  await server.next('get a')
  expect([server.files[A], sheet.read().content]).toEqual(['of another desk', 'of another desk'])
})

test('the choice of the text from elsewhere holds for what was written up to it, and closing waits for it', async () => {
  await open(A)
  server.write(A, 'of another desk')
  sheet.type('new A')
  let answer!: (prefersOwn: boolean) => void
  // Keeps the question open for as long as the test wants, to see what may happen meanwhile.
  writer.prefersOwn.mockReturnValue(new Promise((resolve) => (answer = resolve)))
  void article.readAgain()
  await server.next('get a')
  await server.next('get a')
  sheet.type('new A, and a last letter')
  const closing = article.mayClose()
  // Longer than the five seconds after which closing asks about an unanswered save. Here one
  // question is open already, so no second one comes up and nothing is sent.
  await vi.advanceTimersByTimeAsync(10_000)
  expect([server.waiting, writer.agreesToLose.mock.calls]).toEqual([[], []])
  // The letters typed while the question was open belong to the text that was given up, so they go
  // with it and nothing is left to save.
  answer(false)
  await server.next('get a')
  expect([await closing, sheet.read().content, server.waiting]).toEqual([true, 'of another desk', []])
})

test('nobody is asked while writing; until then nothing of the file is sent, and no word is left out', async () => {
  await open(A)
  server.write(A, 'of another desk')
  sheet.type('new')
  let pause!: () => void
  // The pause stands for the moment the user stops typing. Until the test calls it, even an
  // explicit save sends nothing.
  writer.pause.mockReturnValue(new Promise((resolve) => (pause = resolve)))
  writer.prefersOwn.mockResolvedValue(true)
  void article.readAgain()
  await server.next('get a')
  await server.next('get a')
  sheet.type('new words')
  void article.save()
  await vi.advanceTimersByTimeAsync(50_000)
  expect([server.waiting, writer.prefersOwn.mock.calls]).toEqual([[], []])
  pause()
  await server.next('get a')
  // The words typed after the conflict was found are part of what is saved, as the text is taken
  // from the sheet after the answer.
  await server.next('save a new words')
  expect(writer.prefersOwn).toHaveBeenCalledOnce()
})

test('an article takes the sheet without a question if the files have arrived when the user pauses', async () => {
  await open(A)
  sheet.isUploading = true
  let pause!: () => void
  writer.pause.mockReturnValue(new Promise((resolve) => (pause = resolve)))
  // The upload keeps the article off the sheet at first. When the pause comes the upload is done,
  // so there is nothing left to lose and nobody is asked.
  article.streamText('written')
  expect(sheet.read().content).toBe('old A')
  sheet.isUploading = false
  pause()
  await vi.waitFor(() => expect(sheet.read().content).toBe('written'))
  expect(writer.agreesToLose).not.toHaveBeenCalled()
})

// Each action is a function because the article is made anew before every test, after this table
// has been built.
test.each<[string, () => unknown]>([
  ['closing', () => article.mayClose()],
  ['another document', () => article.open(B)],
  ['an older version', () => article.restore({ fileId: A, title: '', content: 'older' })],
  ['an article', () => article.endStream('written', B)],
])('a file on its way into the text is not dropped unasked for %s', async (_why, act) => {
  await open(A)
  sheet.isUploading = true
  writer.agreesToLose.mockResolvedValue(false)
  await act()
  expect(writer.agreesToLose).toHaveBeenCalledExactlyOnceWith('uploading', expect.any(String))
  // A refusal leaves all as it was: the upload goes on, the text stays and no request is sent.
  expect([sheet.isUploading, sheet.read().content, server.waiting]).toEqual([true, 'old A', []])
})

// An empty text is a valid version here, not a missing one. The unsaved text is sent first, so it
// reaches the service before the empty one replaces it.
test('restoring an empty version empties the document, and keeps what was not saved yet', async () => {
  await open(A)
  sheet.type('new A')
  void article.restore({ fileId: A, title: '', content: '' })
  await server.next('save a new A')
  await server.next('save a ')
  await server.next('get a')
  expect(sheet.read().content).toBe('')
  expect(article.isUnsaved).toBe(false)
})

test.each([true, false])(
  'an older version comes back, whichever of two newer texts the user prefers: the own one: %s',
  async (prefersOwn) => {
    await open(A)
    // More than a minute has to pass, so that restoring begins with a read and finds the other
    // text.
    await vi.advanceTimersByTimeAsync(70_000)
    server.write(A, 'of another desk')
    sheet.type('new A')
    writer.prefersOwn.mockResolvedValue(prefersOwn)
    const restoring = article.restore({ fileId: A, title: '', content: 'older' })
    await server.next('get a')
    // Which requests follow depends on the user's choice, so they are answered as they come until
    // none is left. Both ways have to end with the older version, after one question and without
    // offering a text for copying.
    while (server.waiting[0]) await server.next(server.waiting[0].what)
    expect([await restoring, server.files[A], sheet.read().content]).toEqual([true, 'older', 'older'])
    expect([writer.prefersOwn.mock.calls.length, writer.offer.mock.calls]).toEqual([1, []])
  },
)

test('a newer text that the user prefers to the older version on the sheet takes its place', async () => {
  await open(A)
  server.write(A, 'of another desk')
  sheet.type('new A')
  let pause!: () => void
  // The conflict is found first, but its question waits for the pause. Meanwhile the older version
  // comes onto the sheet and is written on, so the later answer is about that text.
  writer.pause.mockReturnValue(new Promise((resolve) => (pause = resolve)))
  writer.prefersOwn.mockResolvedValue(false)
  void article.readAgain()
  await server.next('get a')
  await server.next('get a')
  void article.restore({ fileId: A, title: '', content: 'older' })
  await open(A)
  sheet.type('older, written on')
  pause()
  await vi.advanceTimersByTimeAsync(0)
  while (server.waiting[0]) await server.next(server.waiting[0].what)
  expect(writer.prefersOwn).toHaveBeenCalledOnce()
  expect([server.files[A], sheet.read().content]).toEqual(['of another desk', 'of another desk'])
})

test.each(['being written', 'open'])(
  'an older version goes into its own file when another article is %s',
  async (how) => {
    // Empty, so the assistant's article can be stored there without a conflict.
    server.files[B] = ''
    await open(A)
    article.streamText('the wh')
    if (how === 'open') {
      void article.endStream(WHOLE, B)
      await server.next('get b')
      await server.next(`save b ${WHOLE}`)
    }
    // The version names its own file. It has to be saved to A even while the sheet shows an
    // article of B, whose file must stay as it is.
    const restoring = article.restore({ fileId: A, title: '', content: 'older' })
    await server.next('save a older')
    await server.next('get a')
    expect([await restoring, sheet.read().content]).toEqual([true, 'older'])
    expect(server.files).toEqual({ [A]: 'older', [B]: how === 'open' ? WHOLE : '' })
  },
)

test('what was written on an older version, which then can’t be restored, replaces the stored text only if the user agrees', async () => {
  writer.prefersOwn.mockResolvedValue(false)
  await open(A)
  void article.restore({ fileId: A, title: '', content: 'older' })
  article.leave()
  openEditor()
  void article.open(A)
  // The read fails while the older version still waits to be saved, so the sheet shows that
  // version without any time from the service.
  await server.next('get a', 'refused')
  sheet.type('older, written on')
  await server.next('save a older', 'refused')
  void article.readAgain()
  await server.next('get a')
  // No stored time is known, so what the service has must count as newer: Lineage.uproot sets the
  // time 0 for this, and the service's 1 differs from it. One question has to come before anything
  // is saved.
  await server.next('get a') // once more, right before it would be saved
  expect(writer.prefersOwn).toHaveBeenCalledOnce()
})

test.each([
  ['is saved if the stored one is that from which it has grown', ['older', 'new A'], 'new A', ['older']],
  ['is offered for copying if the stored one has come after it', ['new A', 'old A'], 'old A', ['new A']],
])('a text that an earlier page has left %s', async (_what, left, stored, offered) => {
  // All are based on time 1, which is also the time of the stored "old A". In the first case the
  // last text left, "new A", is saved and "older" is offered; in the second the last one equals
  // the stored text, so "new A" is offered.
  const kept = left.map((content) => ({
    article: { fileId: A, title: 'a', content, richContent: content },
    basedOn: 1,
  }))
  // Replaces the saves made before the test, so the editor has to be opened again to use them.
  saves = new ArticleSaves(() => kept)
  openEditor()
  await open(A)
  while (server.waiting[0]) await server.next(server.waiting[0].what)
  expect([server.files[A], sheet.read().content]).toEqual([stored, stored])
  expect(writer.offer.mock.calls.map(([{ content }]) => content)).toEqual(offered)
})

test('a document that couldn’t be loaded is, once it is asked for again', async () => {
  void article.open(A)
  await server.next('get a', 'refused')
  void article.readAgain()
  await server.next('get a')
  expect(sheet.read().content).toBe('old A')
})

const WHOLE = 'the whole article'

// Each row gives the file that is named when the article ends, what that file holds by then, and
// the file and text that the sheet should end with. A finished text of the service wins over the
// streamed one, while an empty or partial one gives way. Without a name, the document from before
// comes back.
test.each([
  { why: 'the service has stored it', named: B, stored: WHOLE, becomes: [B, WHOLE] },
  { why: 'its file is still empty', named: B, stored: '', becomes: [B, WHOLE] },
  { why: 'its file holds a part', named: B, stored: 'the whole', becomes: [B, WHOLE] },
  { why: 'the service has finished it', named: B, stored: 'finished', becomes: [B, 'finished'] },
  { why: 'its file is never named', named: '', stored: 'old B', becomes: [A, 'new A'] },
])('an article written by the assistant: $why', async ({ named, stored, becomes: [file = '', text] }) => {
  await open(A)
  // Unsaved when the article begins, so it has to be stored in A before the sheet is used for
  // something else.
  sheet.type('new A')
  article.streamTitle('Title')
  article.streamText('the wh')
  expect(sheet.isEditable).toBe(false)
  await server.next('save a new A')
  server.files[B] = stored
  // The sheet now shows the assistant's text, but the file it belongs to isn't known yet, so
  // nothing can be saved.
  expect(await article.save()).toBeNull()
  void article.endStream(WHOLE, named)
  await server.next(`get ${file[0]}`)
  expect(sheet.read().content).toBe(text)
  while (server.waiting[0]) await server.next(server.waiting[0].what)
  expect(server.files).toEqual({ [A]: 'new A', [B]: file === B ? text : stored })
})

test('the assistant writes on in the open file: its text replaces the one before, but not if it was broken off', async () => {
  await open(A)
  article.streamText('broken')
  // An empty whole text means that the article was broken off. The file is read again and the
  // partial text disappears from the sheet.
  void article.endStream('', A)
  await server.next('get a')
  expect(sheet.read().content).toBe('old A')
  article.streamText(WHOLE)
  void article.endStream(WHOLE, A)
  await server.next('get a')
  await server.next(`save a ${WHOLE}`)
  expect(server.files[A]).toBe(WHOLE)
})

// Null from save and isUnsaved being true belong together: with no file the text can't be stored,
// and it still counts as something to lose.
test('an article without any file stays to be copied', async () => {
  await article.endStream(WHOLE)
  expect(article.state).toMatchObject({ phase: 'open', fileId: '' })
  expect(sheet.read().content).toBe(WHOLE)
  expect(await article.save()).toBeNull()
  expect(article.isUnsaved).toBe(true)
})

test('an article without a file is stored in none: not in an empty one, nor in one opened meanwhile', async () => {
  // An empty file would be the likeliest one to be filled by mistake, yet it is read again and not
  // written to.
  server.files[A] = ''
  await open(A)
  void article.endStream(WHOLE)
  await server.next('get a')
  article.streamText('the wh')
  await open(B)
  // B was opened while the article was streaming. What still arrives of it must not reach the
  // sheet or B's file.
  article.streamText(WHOLE)
  await article.endStream(WHOLE)
  expect([sheet.read().content, server.waiting]).toEqual(['old B', []])
})

test.each([true, false])('text without a file gives way to an article only if the user agrees: %s', async (agrees) => {
  sheet.type('mine')
  writer.agreesToLose.mockResolvedValue(agrees)
  article.streamTitle('Title')
  article.streamText('the wh')
  // The stream goes on while the question is open, but the sheet keeps the user's text until the
  // answer.
  expect(sheet.read().content).toBe('mine')
  await article.endStream(WHOLE)
  // If the user agrees, the title streamed earlier comes along with the whole text. If not,
  // neither shows up, and the question isn't repeated when the stream ends.
  expect(sheet.read()).toMatchObject(agrees ? { title: 'Title', content: WHOLE } : { title: '', content: 'mine' })
  expect(writer.agreesToLose).toHaveBeenCalledExactlyOnceWith('noFile', 'replacing')
})

test.each([true, false])('what was written while the assistant thought: its way is told: %s', async (isWrittenOn) => {
  // The common setup doesn't reset this mock, so calls from earlier tests would be counted here.
  writer.tellReplaced.mockReset()
  await open(A)
  // Marks the moment the question was asked. Text typed after it is saved before the article takes
  // the sheet, and at the end the user is told the file in which it was replaced; without such
  // text nothing is told.
  article.noteQuestion()
  if (isWrittenOn) sheet.type('written meanwhile')
  article.streamText(WHOLE)
  if (isWrittenOn) await server.next('save a written meanwhile')
  void article.endStream(WHOLE, A)
  await server.next('get a')
  expect(writer.tellReplaced.mock.calls).toEqual(isWrittenOn ? [[A]] : [])
})
